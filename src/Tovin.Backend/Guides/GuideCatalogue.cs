namespace Tovin.Backend;

/// <summary>The guides, in French only, as <see cref="FrenchText"/>. Of two that one screen starts, the earlier one is played first.</summary>
static class GuideCatalogue
{
    public static readonly Guide[] All =
    [
        new(
            "first_launch", ["MenuHome"], "Bienvenue dans Tovin",
            [
                Next(
                    "MenuHome/Mood",
                    "Ici, [tu dis comment tu te sens|vous dites comment vous vous sentez]. [Tes|Vos] contacts le voient, et [tu peux changer quand tu veux|vous pouvez changer quand vous voulez]."),
                Next(
                    "MenuHome/Energy",
                    "Voici l’énergie qu’il [te|vous] reste. Elle suit [ton|votre] agenda : certains événements [t’en prennent, d’autres t’en|vous en prennent, d’autres vous en] redonnent."),
                Next("NavBar/Agenda", "L’agenda réunit [tes cours et tes|vos cours et vos] rendez-vous."),
                Next("NavBar/Social", "Dans Social, [tu retrouves tes contacts, tes|vous retrouvez vos contacts, vos] groupes et leurs messages."),
                Next("NavBar/Widgets", "Tous les outils sont ici : tâches, minuteur, respiration et d’autres."),
                Next("NavBar/Home", "Ce bouton [te|vous] ramène à l’accueil."),
            ],
            "C’est tout pour l’instant. [Va à ton|Allez à votre] rythme : le point d’interrogation, en haut, ouvre l’aide et le guide de l’écran."),
        new(
            "import_agenda", ["MenuAgenda"], "Ajouter [ton|votre] emploi du temps",
            [
                Tap("MenuAgenda/Param", "[Tes|Vos] cours peuvent arriver tout seuls dans l’agenda. [Ouvre|Ouvrez] ses réglages."),
                Tap("PopupAgendaParam/Sources", "[Ouvre|Ouvrez] « Mes calendriers »."),
                Tap("PopupAgendaSources/Add", "[Appuie|Appuyez] sur « Ajouter un calendrier »."),
                Next(
                    "PopupAddAgendaSource/Ade",
                    "Pour l’emploi du temps de [ta fac, allume|votre fac, allumez] cet interrupteur. Pour un autre calendrier, [laisse|laissez]-le éteint."),
                IfShown("PopupAddAgendaSource/AdeCode", "[Écris ici ton|Écrivez ici votre] numéro étudiant. Il sert à trouver [tes|vos] cours."),
                IfShown("PopupAddAgendaSource/Url", "[Colle|Collez] ici l’adresse du calendrier, si [tu l’as|vous l’avez] sous la main."),
                Next("PopupAddAgendaSource/Name", "[Donne|Donnez]-lui un nom, pour le reconnaître."),
                Next("PopupAddAgendaSource/Add", "Ce bouton ajoute le calendrier. [Tu pourras|Vous pourrez] appuyer dessus juste après le guide."),
            ],
            "À [toi : ajoute|vous : ajoutez] ce calendrier, ou [ferme|fermez] le formulaire et [reviens|revenez]-y un autre jour."),
        new(
            "widgets", ["MenuWidgets"], "[Tes|Vos] outils",
            [
                Next("MenuWidgets/FirstWidget", "Chaque tuile ouvre un outil. Ils sont rangés par thème."),
            ],
            "Avec l’épingle, en haut de l’écran, [tu choisis|vous choisissez] les outils que [tu veux|vous voulez] voir sur l’accueil."),
        new(
            "agenda", ["MenuAgenda"], "Créer un événement",
            [
                Tap("MenuAgenda/Add", "[Appuie|Appuyez] ici pour préparer un événement. Rien n’est enregistré sans [toi|vous]."),
                Do("PopupAgendaEvent/Title", "[Écris|Écrivez] un titre, par exemple « Révisions »."),
                Next("PopupAgendaEvent/When", "Voici le jour et les heures. [Tu pourras|Vous pourrez] les changer après le guide."),
                Next("PopupAgendaEvent/Tabs", "Un événement a trois onglets : Général, Énergie et Tâches."),
                Tap("PopupAgendaEvent/EnergyTab", "[Ouvre|Ouvrez] l’onglet « Énergie »."),
                Next(
                    "PopupAgendaEvent/Energy",
                    "[Indique|Indiquez] l’énergie que cet événement [te coûte ou te redonne. Ta|vous coûte ou vous redonne. Votre] jauge en tiendra compte."),
                Next("PopupAgendaEvent/Save", "Ce bouton enregistre l’événement. [Tu pourras|Vous pourrez] appuyer dessus juste après le guide."),
            ],
            "À [toi : enregistre|vous : enregistrez] cet événement, ou [ferme|fermez]-le si c’était juste pour essayer.",
            HelpTopic: "MenuAgenda"),
        new(
            "social", ["MenuSocial"], "Ajouter un contact",
            [
                Tap(
                    "MenuSocial/Contacts",
                    "[Tes|Vos] contacts sont les gens avec qui [tu peux discuter. Ouvre|vous pouvez discuter. Ouvrez] « Contacts »."),
                Tap("MenuContacts/Add", "[Appuie|Appuyez] ici pour chercher quelqu’un."),
                Do(
                    "MenuRelationshipRequest/SearchInput",
                    "[Écris|Écrivez] le nom, le pseudo ou l’e-mail d’une personne que [tu connais|vous connaissez]."),
                Tap("MenuRelationshipRequest/SearchButton", "[Lance|Lancez] la recherche. La personne n’en saura rien."),
                Next(
                    "MenuRelationshipRequest/Results",
                    "Les personnes trouvées s’affichent ici. Après le guide, « Ajouter » leur envoie une demande."),
            ],
            "Une personne devient [ton|votre] contact quand elle accepte [ta|votre] demande. [Tu peux|Vous pouvez] alors lui écrire."),
        new(
            "prerecorded", ["MenuWidgetPreRecordedMessages"], "Des messages qui parlent pour [toi|vous]",
            [
                Next(
                    "MenuWidgetPreRecordedMessages/Text",
                    "Quand parler est difficile, [tu peux|vous pouvez] montrer un de ces messages. Un appui l’affiche en grand."),
                Next("MenuWidgetPreRecordedMessages/Play", "Avec ce bouton, Tovin dit le message à voix haute."),
                Next(
                    "MenuWidgetPreRecordedMessages/Add",
                    "Ici, [tu ajoutes tes propres messages : écris-les, ou enregistre ta|vous ajoutez vos propres messages : écrivez-les, ou enregistrez votre] voix."),
            ],
            "[Prépare|Préparez]-les à un moment calme : ils seront là quand [tu en auras|vous en aurez] besoin."),
        new(
            "emergency", ["MenuReferents"], "[Tes|Vos] contacts d’urgence",
            [
                Next(
                    "MenuReferents/Invite",
                    "Un contact d’urgence est une personne de confiance, qui reçoit [tes|vos] alertes. Ce bouton sert à en inviter une, même si elle n’a pas Tovin."),
            ],
            "La personne reçoit [tes|vos] alertes une fois qu’elle a accepté. En cas de danger immédiat, [appelle|appelez] le 112, ou [écris|écrivez] au 114 par SMS."),
        new(
            "my_infos", ["MenuWidgetMyInfos"], "Garder une information",
            [
                Tap(
                    "MenuWidgetMyInfos/AddButton",
                    "[Garde|Gardez] ici ce que [tu ne veux|vous ne voulez] pas chercher. [Appuie|Appuyez] sur ce bouton pour écrire une première note."),
                Tap("PopupDocument/TypeText", "[Tu peux|Vous pouvez] garder un fichier, un lien ou un texte. [Choisis|Choisissez] « Texte »."),
                Do("PopupDocument/Name", "[Donne|Donnez] un nom à [ta|votre] note, par exemple « Ma salle »."),
                Do("PopupDocument/Text", "[Écris ce que tu veux|Écrivez ce que vous voulez] retrouver."),
                Tap("PopupDocument/Ok", "[Appuie|Appuyez] sur « Enregistrer »."),
                Next("MenuWidgetMyInfos/NewDoc", "Voici [ta|votre] note."),
                Next("MenuWidgetMyInfos/List", "Chaque document a sa tuile. Il suffit d’appuyer dessus pour l’ouvrir."),
            ],
            "Sur chaque tuile, le crayon modifie le document et la corbeille le supprime."),
        new(
            "campus_infos", ["MenuWidgetCampusInfos"], "Les infos de [ton|votre] campus",
            [
                Next(
                    "MenuWidgetCampusInfos/CampusDocs",
                    "Les documents de [ton|votre] établissement arrivent ici. [Tu peux|Vous pouvez] masquer ceux qui ne [te|vous] servent pas."),
                IfShown("MenuWidgetCampusInfos/Restore", "Les documents masqués ne sont pas perdus : [tu les retrouves|vous les retrouvez] ici."),
            ],
            "[Tu peux aussi ajouter tes|Vous pouvez aussi ajouter vos] propres documents, avec « Ajouter »."),
        new(
            "useful_apps", ["MenuWidgetUsefullAppsOrga", "MenuWidgetUsefullAppsUnderstand", "MenuWidgetUsefullAppsCare", "MenuWidgetUsefullAppsInfos"],
            "Des applis utiles",
            [
                Next(
                    "MenuWidgetUsefullApps/List",
                    "Voici d’autres applis qui peuvent [t’aider|vous aider]. Chacune a sa page, qui s’ouvre dans [ton|votre] navigateur."),
            ],
            "Ce sont seulement des idées : [garde ce qui te|gardez ce qui vous] convient."),
        new(
            "todo_lists", ["MenuWidgetToDoLists"], "[Ta|Votre] première liste",
            [
                Tap("MenuWidgetToDoLists/StandaloneTab", "Faisons une liste ensemble. [Appuie|Appuyez] sur « Mes listes »."),
                Tap("MenuWidgetToDoLists/NewList", "[Appuie|Appuyez] ici pour créer une liste."),
                Do("PopupEditTodoList/Name", "[Donne|Donnez]-lui un nom, par exemple « Cette semaine »."),
                Tap("PopupEditTodoList/Ok", "[Appuie|Appuyez] sur « Enregistrer »."),
                Tap("MenuWidgetToDoLists/NewListAddTask", "[Ta|Votre] liste est prête. [Appuie|Appuyez] sur « Ajouter une tâche »."),
                Do("PopupEditTodoItem/Name", "[Écris|Écrivez] une chose à faire. Une toute petite suffit."),
                Tap("PopupEditTodoItem/Ok", "[Appuie|Appuyez] sur « Enregistrer »."),
                Next("MenuWidgetToDoLists/NewListTasks", "Voici [ta tâche. Coche|votre tâche. Cochez]-la quand elle est faite."),
                Next("MenuWidgetToDoLists/Tabs", "Les listes liées à un événement sont dans l’onglet « Avec l’agenda »."),
            ],
            "[Ta|Votre] liste est enregistrée. Une tâche à la fois, c’est déjà bien.",
            HelpTopic: "MenuWidgetToDoLists"),
        new(
            "time_timer", ["MenuWidgetTimeTimer"], "Voir le temps passer",
            [
                Do("MenuWidgetTimeTimer/Duration", "[Appuie ici et choisis|Appuyez ici et choisissez] une durée, jusqu’à une heure."),
                Next("MenuWidgetTimeTimer/Start", "« Commencer » lance le minuteur. [Tu peux|Vous pouvez] ensuite le mettre en pause ou l’arrêter."),
            ],
            "La partie colorée du disque montre le temps qui reste."),
        new(
            "activity_report", ["MenuWidgetActivityReport"], "[Ton|Votre] bilan",
            [
                Next("MenuWidgetActivityReport/Period", "Ici, [tu choisis|vous choisissez] la période à regarder, d’un jour à une année."),
                Next(
                    "MenuWidgetActivityReport/Indicators",
                    "Ici, [tu choisis ce que tu veux voir : ton énergie, tes émotions, tes|vous choisissez ce que vous voulez voir : votre énergie, vos émotions, vos] tâches…"),
                Next("MenuWidgetActivityReport/Chart", "Le graphique montre cette période. Ce n’est pas une note, juste un repère."),
            ],
            "[Tu décides|Vous décidez] de ce qui est compté, avec le bouclier en haut de l’écran."),
        new(
            "day_review", ["PopupDayMoodCheck"], "Le point sur [ta|votre] journée",
            [
                Next("PopupDayMoodCheck/List", "Voici les événements de [ta|votre] journée qui sont terminés."),
                Next(
                    "PopupDayMoodCheck/Thumbs",
                    "Pouce en haut si ça s’est bien passé, pouce en bas sinon. [Ta|Votre] réponse est enregistrée tout de suite."),
            ],
            "[Réponds seulement si tu en as envie. Tes|Répondez seulement si vous en avez envie. Vos] réponses comptent dans « Mon bilan », sous « Ressenti »."),
        new(
            "my_energy", ["MenuWidgetMyEnergy"], "[Ton|Votre] énergie",
            [
                Next("MenuWidgetMyEnergy/Gauge", "Voici [ton|votre] énergie au fil de la journée, d’après les événements de [ton|votre] agenda."),
                Next(
                    "MenuWidgetMyEnergy/Limits",
                    "[Règle ici ton|Réglez ici votre] énergie par jour, et la réserve que [tu veux|vous voulez] garder."),
                IfShown("MenuWidgetMyEnergy/Save", "[Tu as|Vous avez] changé un réglage. Après le guide, ce bouton l’enregistre."),
            ],
            "Il n’y a pas de bon chiffre. [Ajuste|Ajustez]-le peu à peu, selon ce que [tu ressens|vous ressentez]."),
        new(
            "ambiances", ["MenuWidgetMyAmbiances"], "[Tes|Vos] ambiances",
            [
                Next("MenuWidgetMyAmbiances/List", "Une ambiance, c’est une image et un son qui tourne en boucle. En voici une, prête à lancer."),
                Next(
                    "MenuWidgetMyAmbiances/Compose",
                    "Ici, [tu composes la tienne,|vous composez la vôtre,] avec l’image et le son de [ton|votre] choix."),
            ],
            "[Tu peux aussi ajouter tes|Vous pouvez aussi ajouter vos] propres photos et [tes|vos] propres sons."),
        new(
            "sensors", ["MenuWidgetNoiseLevel", "MenuWidgetLightLevel"], "Le bruit et la lumière",
            [
                Next("MenuWidgetSensor/Gauge", "Cette jauge montre le niveau autour de [toi|vous]. Les mesures ne sont ni gardées ni envoyées."),
                Next(
                    "MenuWidgetSensor/Threshold",
                    "Le seuil est le niveau à partir duquel c’est trop pour [toi. Règle|vous. Réglez]-le avec ce curseur."),
            ],
            "Sur cet écran, Tovin [te|vous] prévient si le seuil est dépassé trop longtemps. L’aide, en haut, explique comment avoir cette alerte partout."),
        new(
            "reflexive_time", ["MenuWidgetReflexiveTime"], "Prendre du recul",
            [
                Next(
                    "MenuWidgetReflexiveTime/Period",
                    "Ici, [tu choisis|vous choisissez] la période sur laquelle [tu veux|vous voulez] revenir."),
                Next(
                    "MenuWidgetReflexiveTime/StartButton",
                    "« Commencer » ouvre une discussion avec le compagnon. C’est un programme, pas une personne."),
                Next(
                    "MenuWidgetReflexiveTime/Prefs",
                    "Ici, [tu règles|vous réglez] son ton et ce que [tu partages|vous partagez] avec lui."),
            ],
            "[Tu peux|Vous pouvez] quitter une discussion quand [tu veux|vous voulez], et la reprendre plus tard."),
        new(
            "garden", ["MenuWidgetMyGarden"], "[Ton|Votre] jardin",
            [
                Next(
                    "MenuWidgetMyGarden/Info",
                    "Le jardin suit [tes derniers jours : ton énergie, tes émotions et tes|vos derniers jours : votre énergie, vos émotions et vos] tâches. Ce bouton explique comment il pousse."),
                Next("MenuWidgetMyGarden/Settings", "Ici, [tu choisis|vous choisissez] ce qui compte pour lui, et le volume de ses sons."),
            ],
            "Parfois le jardin se repose, et c’est normal. Il repoussera."),
    ];

    private static GuideStep Next(string anchor, string text) => new(anchor, "next", text);

    private static GuideStep IfShown(string anchor, string text) => new(anchor, "next", text, Optional: true);

    private static GuideStep Tap(string anchor, string text) => new(anchor, "tap", text);

    private static GuideStep Do(string anchor, string text) => new(anchor, "do", text);
}
