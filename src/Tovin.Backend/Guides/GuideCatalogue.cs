namespace Tovin.Backend;

/// <summary>The guides, in French only. Of two that one screen starts, the earlier one is played first.</summary>
static class GuideCatalogue
{
    public static readonly Guide[] All =
    [
        new(
            "first_launch", ["MenuHome"], "Bienvenue dans Tovin",
            [
                Next("MenuHome/Mood", "Ici, tu dis comment tu te sens. Tes contacts le voient, et tu peux changer quand tu veux."),
                Next(
                    "MenuHome/Energy",
                    "Voici l’énergie qu’il te reste. Elle suit ton agenda : certains événements t’en prennent, d’autres t’en redonnent."),
                Next("NavBar/Agenda", "L’agenda réunit tes cours et tes rendez-vous."),
                Next("NavBar/Social", "Dans Social, tu retrouves tes contacts, tes groupes et leurs messages."),
                Next("NavBar/Widgets", "Tous les outils sont ici : tâches, minuteur, respiration et d’autres."),
                Next("NavBar/Home", "Ce bouton te ramène à l’accueil."),
            ],
            "C’est tout pour l’instant. Va à ton rythme : le point d’interrogation, en haut, ouvre l’aide et le guide de l’écran."),
        new(
            "import_agenda", ["MenuAgenda"], "Ajouter ton emploi du temps",
            [
                Tap("MenuAgenda/Param", "Tes cours peuvent arriver tout seuls dans l’agenda. Ouvre ses réglages."),
                Tap("PopupAgendaParam/Sources", "Ouvre « Mes calendriers »."),
                Tap("PopupAgendaSources/Add", "Appuie sur « Ajouter un calendrier »."),
                Next(
                    "PopupAddAgendaSource/Ade",
                    "Pour l’emploi du temps de ta fac, allume cet interrupteur. Pour un autre calendrier, laisse-le éteint."),
                IfShown("PopupAddAgendaSource/AdeCode", "Écris ici ton numéro étudiant. Il sert à trouver tes cours."),
                IfShown("PopupAddAgendaSource/Url", "Colle ici l’adresse du calendrier, si tu l’as sous la main."),
                Next("PopupAddAgendaSource/Name", "Donne-lui un nom, pour le reconnaître."),
                Next("PopupAddAgendaSource/Add", "Ce bouton ajoute le calendrier. Tu pourras appuyer dessus juste après le guide."),
            ],
            "À toi : ajoute ce calendrier, ou ferme le formulaire et reviens-y un autre jour."),
        new(
            "widgets", ["MenuWidgets"], "Tes outils",
            [
                Next("MenuWidgets/FirstWidget", "Chaque tuile ouvre un outil. Ils sont rangés par thème."),
            ],
            "Avec l’épingle, en haut de l’écran, tu choisis les outils que tu veux voir sur l’accueil."),
        new(
            "agenda", ["MenuAgenda"], "Créer un événement",
            [
                Tap("MenuAgenda/Add", "Appuie ici pour préparer un événement. Rien n’est enregistré sans toi."),
                Do("PopupAgendaEvent/Title", "Écris un titre, par exemple « Révisions »."),
                Next("PopupAgendaEvent/When", "Voici le jour et les heures. Tu pourras les changer après le guide."),
                Next("PopupAgendaEvent/Tabs", "Un événement a trois onglets : Général, Énergie et Tâches."),
                Tap("PopupAgendaEvent/EnergyTab", "Ouvre l’onglet « Énergie »."),
                Next("PopupAgendaEvent/Energy", "Indique l’énergie que cet événement te coûte ou te redonne. Ta jauge en tiendra compte."),
                Next("PopupAgendaEvent/Save", "Ce bouton enregistre l’événement. Tu pourras appuyer dessus juste après le guide."),
            ],
            "À toi : enregistre cet événement, ou ferme-le si c’était juste pour essayer.",
            HelpTopic: "MenuAgenda"),
        new(
            "social", ["MenuSocial"], "Ajouter un contact",
            [
                Tap("MenuSocial/Contacts", "Tes contacts sont les gens avec qui tu peux discuter. Ouvre « Contacts »."),
                Tap("MenuContacts/Add", "Appuie ici pour chercher quelqu’un."),
                Do("MenuRelationshipRequest/SearchInput", "Écris le nom, le pseudo ou l’e-mail d’une personne que tu connais."),
                Tap("MenuRelationshipRequest/SearchButton", "Lance la recherche. La personne n’en saura rien."),
                Next(
                    "MenuRelationshipRequest/Results",
                    "Les personnes trouvées s’affichent ici. Après le guide, « Ajouter » leur envoie une demande."),
            ],
            "Une personne devient ton contact quand elle accepte ta demande. Vous pouvez alors vous écrire."),
        new(
            "prerecorded", ["MenuWidgetPreRecordedMessages"], "Des messages qui parlent pour toi",
            [
                Next("MenuWidgetPreRecordedMessages/Text", "Quand parler est difficile, tu peux montrer un de ces messages. Un appui l’affiche en grand."),
                Next("MenuWidgetPreRecordedMessages/Play", "Avec ce bouton, Tovin dit le message à voix haute."),
                Next("MenuWidgetPreRecordedMessages/Add", "Ici, tu ajoutes tes propres messages : écris-les, ou enregistre ta voix."),
            ],
            "Prépare-les à un moment calme : ils seront là quand tu en auras besoin."),
        new(
            "emergency", ["MenuReferents"], "Tes contacts d’urgence",
            [
                Next(
                    "MenuReferents/Invite",
                    "Un contact d’urgence est une personne de confiance, qui reçoit tes alertes. Ce bouton sert à en inviter une, même si elle n’a pas Tovin."),
            ],
            "La personne reçoit tes alertes une fois qu’elle a accepté. En cas de danger immédiat, appelle le 112, ou écris au 114 par SMS."),
        new(
            "my_infos", ["MenuWidgetMyInfos"], "Garder une information",
            [
                Tap("MenuWidgetMyInfos/AddButton", "Garde ici ce que tu ne veux pas chercher. Appuie sur ce bouton pour écrire une première note."),
                Tap("PopupDocument/TypeText", "Tu peux garder un fichier, un lien ou un texte. Choisis « Texte »."),
                Do("PopupDocument/Name", "Donne un nom à ta note, par exemple « Ma salle »."),
                Do("PopupDocument/Text", "Écris ce que tu veux retrouver."),
                Tap("PopupDocument/Ok", "Appuie sur « Enregistrer »."),
                Next("MenuWidgetMyInfos/NewDoc", "Voici ta note."),
                Next("MenuWidgetMyInfos/List", "Chaque document a sa tuile. Il suffit d’appuyer dessus pour l’ouvrir."),
            ],
            "Sur chaque tuile, le crayon modifie le document et la corbeille le supprime."),
        new(
            "campus_infos", ["MenuWidgetCampusInfos"], "Les infos de ton campus",
            [
                Next("MenuWidgetCampusInfos/CampusDocs", "Les documents de ton établissement arrivent ici. Tu peux masquer ceux qui ne te servent pas."),
                IfShown("MenuWidgetCampusInfos/Restore", "Les documents masqués ne sont pas perdus : tu les retrouves ici."),
            ],
            "Tu peux aussi ajouter tes propres documents, avec « Ajouter »."),
        new(
            "useful_apps", ["MenuWidgetUsefullAppsOrga", "MenuWidgetUsefullAppsUnderstand", "MenuWidgetUsefullAppsCare", "MenuWidgetUsefullAppsInfos"],
            "Des applis utiles",
            [
                Next("MenuWidgetUsefullApps/List", "Voici d’autres applis qui peuvent t’aider. Chacune a sa page, qui s’ouvre dans ton navigateur."),
            ],
            "Ce sont seulement des idées : garde ce qui te convient."),
        new(
            "todo_lists", ["MenuWidgetToDoLists"], "Ta première liste",
            [
                Tap("MenuWidgetToDoLists/StandaloneTab", "Faisons une liste ensemble. Appuie sur « Mes listes »."),
                Tap("MenuWidgetToDoLists/NewList", "Appuie ici pour créer une liste."),
                Do("PopupEditTodoList/Name", "Donne-lui un nom, par exemple « Cette semaine »."),
                Tap("PopupEditTodoList/Ok", "Appuie sur « Enregistrer »."),
                Tap("MenuWidgetToDoLists/NewListAddTask", "Ta liste est prête. Appuie sur « Ajouter une tâche »."),
                Do("PopupEditTodoItem/Name", "Écris une chose à faire. Une toute petite suffit."),
                Tap("PopupEditTodoItem/Ok", "Appuie sur « Enregistrer »."),
                Next("MenuWidgetToDoLists/NewListTasks", "Voici ta tâche. Coche-la quand elle est faite."),
                Next("MenuWidgetToDoLists/Tabs", "Les listes liées à un événement sont dans l’onglet « Avec l’agenda »."),
            ],
            "Ta liste est enregistrée. Une tâche à la fois, c’est déjà bien.",
            HelpTopic: "MenuWidgetToDoLists"),
        new(
            "time_timer", ["MenuWidgetTimeTimer"], "Voir le temps passer",
            [
                Do("MenuWidgetTimeTimer/Duration", "Appuie ici et choisis une durée, jusqu’à une heure."),
                Next("MenuWidgetTimeTimer/Start", "« Commencer » lance le minuteur. Tu peux ensuite le mettre en pause ou l’arrêter."),
            ],
            "La partie colorée du disque montre le temps qui reste."),
        new(
            "activity_report", ["MenuWidgetActivityReport"], "Ton bilan",
            [
                Next("MenuWidgetActivityReport/Period", "Ici, tu choisis la période à regarder, d’un jour à une année."),
                Next("MenuWidgetActivityReport/Indicators", "Ici, tu choisis ce que tu veux voir : ton énergie, tes émotions, tes tâches…"),
                Next("MenuWidgetActivityReport/Chart", "Le graphique montre cette période. Ce n’est pas une note, juste un repère."),
            ],
            "Tu décides de ce qui est compté, avec le bouclier en haut de l’écran."),
        new(
            "day_review", ["PopupDayMoodCheck"], "Le point sur ta journée",
            [
                Next("PopupDayMoodCheck/List", "Voici les événements de ta journée qui sont terminés."),
                Next(
                    "PopupDayMoodCheck/Thumbs",
                    "Pouce en haut si ça s’est bien passé, pouce en bas sinon. Ta réponse est enregistrée tout de suite."),
            ],
            "Réponds seulement si tu en as envie. Tes réponses comptent dans « Mon bilan », sous « Ressenti »."),
        new(
            "my_energy", ["MenuWidgetMyEnergy"], "Ton énergie",
            [
                Next("MenuWidgetMyEnergy/Gauge", "Voici ton énergie au fil de la journée, d’après les événements de ton agenda."),
                Next("MenuWidgetMyEnergy/Limits", "Règle ici ton énergie par jour, et la réserve que tu veux garder."),
                IfShown("MenuWidgetMyEnergy/Save", "Tu as changé un réglage. Après le guide, ce bouton l’enregistre."),
            ],
            "Il n’y a pas de bon chiffre. Ajuste-le peu à peu, selon ce que tu ressens."),
        new(
            "ambiances", ["MenuWidgetMyAmbiances"], "Tes ambiances",
            [
                Next("MenuWidgetMyAmbiances/List", "Une ambiance, c’est une image et un son qui tourne en boucle. En voici une, prête à lancer."),
                Next("MenuWidgetMyAmbiances/Compose", "Ici, tu composes la tienne, avec l’image et le son de ton choix."),
            ],
            "Tu peux aussi ajouter tes propres photos et tes propres sons."),
        new(
            "sensors", ["MenuWidgetNoiseLevel", "MenuWidgetLightLevel"], "Le bruit et la lumière",
            [
                Next("MenuWidgetSensor/Gauge", "Cette jauge montre le niveau autour de toi. Les mesures ne sont ni gardées ni envoyées."),
                Next("MenuWidgetSensor/Threshold", "Le seuil est le niveau à partir duquel c’est trop pour toi. Règle-le avec ce curseur."),
            ],
            "Sur cet écran, Tovin te prévient si le seuil est dépassé trop longtemps. L’aide, en haut, explique comment avoir cette alerte partout."),
        new(
            "reflexive_time", ["MenuWidgetReflexiveTime"], "Prendre du recul",
            [
                Next("MenuWidgetReflexiveTime/Period", "Ici, tu choisis la période sur laquelle tu veux revenir."),
                Next(
                    "MenuWidgetReflexiveTime/StartButton",
                    "« Commencer » ouvre une discussion avec le compagnon. C’est un programme, pas une personne."),
                Next("MenuWidgetReflexiveTime/Prefs", "Ici, tu règles son ton et ce que tu partages avec lui."),
            ],
            "Tu peux quitter une discussion quand tu veux, et la reprendre plus tard."),
        new(
            "garden", ["MenuWidgetMyGarden"], "Ton jardin",
            [
                Next(
                    "MenuWidgetMyGarden/Info",
                    "Le jardin suit tes derniers jours : ton énergie, tes émotions et tes tâches. Ce bouton explique comment il pousse."),
                Next("MenuWidgetMyGarden/Settings", "Ici, tu choisis ce qui compte pour lui, et le volume de ses sons."),
            ],
            "Parfois le jardin se repose, et c’est normal. Il repoussera."),
    ];

    private static GuideStep Next(string anchor, string text) => new(anchor, "next", text);

    private static GuideStep IfShown(string anchor, string text) => new(anchor, "next", text, Optional: true);

    private static GuideStep Tap(string anchor, string text) => new(anchor, "tap", text);

    private static GuideStep Do(string anchor, string text) => new(anchor, "do", text);
}
