namespace Tovin.Backend;

/// <summary>All articles of the help. Words in bold are those of the program's screens: change them together.</summary>
static class HelpArticles
{
    public static readonly HelpSection[] Sections =
    [
        new("accueil", "Premiers pas",
        [
            new("decouvrir-tovin", "Un petit tour de Tovin", ["MenuHome"],
            [
                "**Accueil** montre [ton humeur, ton|votre humeur, votre] énergie du moment et [tes|vos] outils.",
                "**Agenda** garde [tes|vos] événements, et l’énergie qu’ils [te prennent ou te|vous prennent ou vous] donnent.",
                "**Social** réunit [tes contacts, tes groupes et tes|vos contacts, vos groupes et vos] notifications.",
                "**Outils** propose tout le reste : tâches, minuteur, respiration, jardin…",
                "Si ça ne va pas, le bouton **Prévenir** de l’accueil alerte [tes|vos] contacts d’urgence.",
            ], "Rien n’est obligatoire. [Commence|Commencez] par un seul outil, celui qui [te|vous] parle.", VideoSeconds: 30),
            new("choisir-mes-outils", "Choisir les outils de l’accueil", ["MenuHome", "MenuWidgets"],
            [
                "[Ouvre **Outils**, puis appuie|Ouvrez **Outils**, puis appuyez] sur l’épingle, en haut.",
                "[Allume|Allumez] les outils que [tu veux|vous voulez] voir sur l’accueil. Les autres restent dans Outils.",
                "Sur l’accueil, [garde|gardez] une tuile appuyée, puis [fais|faites]-la glisser pour changer sa place. Au clavier : Alt et les flèches.",
            ], "La roue dentée de l’accueil ouvre les **Réglages** : apparence, langue, sons et guides."),
        ]),
        new("agenda", "Agenda",
        [
            new("ajouter-un-evenement", "Ajouter ou déplacer un événement", ["MenuAgenda"],
            [
                "Dans **Agenda**, [appuie|appuyez] sur le bouton **+**.",
                "[Écris|Écrivez] un **Titre**, puis [choisis|choisissez] la date, le début et la fin.",
                "Si [tu veux, ajoute|vous voulez, ajoutez] un **Rappel**, et [règle|réglez] l’**Énergie prévue** dans l’onglet **Énergie**.",
                "[Appuie|Appuyez] sur **Enregistrer**.",
                "Pour le déplacer, en vue **Jour** ou **Semaine**, [garde-le appuyé puis fais|gardez-le appuyé puis faites]-le glisser.",
            ], "Au clavier, Alt et les flèches déplacent un événement. Entrée valide, Échap annule."),
            new("ajouter-mon-emploi-du-temps", "Ajouter mon emploi du temps", ["MenuAgenda", "StudentId"],
            [
                "Dans **Agenda**, [appuie|appuyez] sur la roue dentée, puis sur **Mes calendriers**.",
                "[Appuie|Appuyez] sur **Ajouter un calendrier**.",
                "[Allume|Allumez] **Emploi du temps de la fac** et [écris ton|écrivez votre] **Numéro étudiant**.",
                "Pour un autre calendrier, [laisse|laissez] ce choix éteint et [colle|collez] l’**Adresse du calendrier**.",
                "[Choisis|Choisissez] un nom et une couleur, puis [appuie|appuyez] sur **Ajouter**.",
            ], "Ce que [tu changes|vous changez] sur un cours dans Tovin ne modifie pas le calendrier de [ta|votre] fac."),
        ]),
        new("proches", "Contacts et alertes",
        [
            new("ajouter-un-contact", "Ajouter un contact et lui écrire", ["MenuSocial", "MenuContacts"],
            [
                "Dans **Social**, [ouvre **Contacts**, puis appuie|ouvrez **Contacts**, puis appuyez] sur **Ajouter un contact**.",
                "[Écris|Écrivez] le nom, le pseudo ou l’e-mail de la personne, puis [appuie|appuyez] sur la loupe.",
                "[Appuie|Appuyez] sur **Ajouter** à côté de son nom. [Ta|Votre] demande reste dans **En attente** jusqu’à sa réponse.",
                "Quand elle a accepté, [ouvre|ouvrez] sa fiche dans [tes contacts et appuie|vos contacts et appuyez] sur **Écrire**.",
            ], "[Tes contacts voient ton humeur et ta disponibilité. Tu les choisis|Vos contacts voient votre humeur et votre disponibilité. Vous les choisissez] sur l’accueil."),
            new("repondre-a-une-demande", "Répondre à une demande, ou bloquer quelqu’un", ["MenuContacts"],
            [
                "Dans **Contacts**, [ouvre|ouvrez] l’onglet **En attente**.",
                "[Choisis|Choisissez] **Accepter** ou **Refuser**. [Tu peux prendre ton|Vous pouvez prendre votre] temps.",
                "Pour qu’un contact ne puisse plus [t’écrire, ouvre|vous écrire, ouvrez] sa fiche et [choisis|choisissez] **Bloquer**.",
            ], "Pour débloquer quelqu’un, [ouvre|ouvrez] la roue dentée de **Social**, puis **Personnes bloquées**."),
            new("ajouter-un-contact-d-urgence", "Ajouter un contact d’urgence", ["MenuReferents", "InviteReferent"],
            [
                "Dans **Social**, [appuie|appuyez] sur la roue dentée, puis sur **Contacts d’urgence**.",
                "[Appuie|Appuyez] sur **Ajouter une personne**.",
                "Si elle utilise Tovin, [cherche-la|cherchez-la] dans l’appli. Elle y reçoit [ta|votre] demande.",
                "Sinon, [invite|invitez]-la par e-mail. Avec le lien reçu, valable 7 jours, elle confirme son numéro de téléphone.",
                "Tant qu’elle est **En attente**, elle ne reçoit pas encore [tes|vos] alertes.",
            ], "[Parles|Parlez]-en avec elle un jour calme : elle saura quoi faire quand une alerte arrive."),
            new("prevenir-un-proche", "Prévenir un proche", ["MenuSocial", "MenuReferents"],
            [
                "Sur l’accueil, [appuie|appuyez] sur **Prévenir**. Dans **Social**, c’est le bouton **Prévenir un proche**.",
                "[Choisis|Choisissez] le message qui convient, par exemple « Je ne vais pas bien ».",
                "[Coche|Cochez] les contacts d’urgence à prévenir, puis [appuie|appuyez] sur **Envoyer**.",
                "[Tu as|Vous avez] quelques secondes pour **Annuler**. [Garde|Gardez] la fenêtre affichée : si [tu la réduis|vous la réduisez], rien ne part.",
                "Tovin [te|vous] dit ensuite si l’alerte est partie.",
            ], "Tovin n’appelle pas les secours. En cas de danger, [appelle|appelez] le **112**, ou [écris|écrivez] au **114** par SMS."),
            new("faire-parler-un-message", "Faire parler un message à ma place", ["MenuWidgetPreRecordedMessages"],
            [
                "Dans **Messages prêts**, [appuie|appuyez] sur le triangle d’un message : Tovin le dit à voix haute.",
                "Pour le montrer sans bruit, [appuie|appuyez] sur son texte. Il s’affiche en grand.",
                "Pour ajouter [le tien, choisis|le vôtre, choisissez] **Écrire** ou **Enregistrer ma voix**.",
                "Le crayon modifie un message. La corbeille le supprime.",
            ], "Le bouton en forme de personne qui parle, en haut, ouvre le **Choix de la voix**."),
        ]),
        new("organisation", "M’organiser",
        [
            new("faire-une-liste", "Faire une liste de tâches", ["MenuWidgetToDoLists"],
            [
                "Dans **Mes tâches**, [ouvre|ouvrez] l’onglet **Mes listes**.",
                "[Appuie|Appuyez] sur **Nouvelle liste de tâches**, [donne-lui|donnez-lui] un nom, puis [appuie|appuyez] sur **Enregistrer**.",
                "Dans la liste, [appuie|appuyez] sur **Ajouter une tâche**.",
                "[Coche|Cochez] chaque tâche quand elle est faite.",
            ], "Une liste liée à un événement se trouve dans l’onglet **Avec l’agenda**."),
            new("utiliser-un-modele", "Réutiliser une liste avec un modèle", ["MenuWidgetToDoLists"],
            [
                "Dans **Mes tâches**, [ouvre|ouvrez] l’onglet **Modèles**, puis [appuie|appuyez] sur **Nouveau modèle de liste**.",
                "[Ajoute|Ajoutez] les tâches qui reviennent souvent, comme celles pour préparer [ton|votre] sac.",
                "Le jour venu, dans **Mes listes**, [appuie|appuyez] sur **Utiliser un modèle**.",
            ], "[Tu as|Vous avez] déjà la bonne liste ? [Modifie-la et choisis|Modifiez-la et choisissez] **En faire un modèle**."),
            new("lancer-le-minuteur", "Voir le temps qui reste", ["MenuWidgetTimeTimer"],
            [
                "Dans **Minuteur**, [règle|réglez] la durée sur le cadran, jusqu’à une heure. Les flèches du clavier marchent aussi.",
                "[Appuie|Appuyez] sur **Commencer**. Le disque de couleur diminue avec le temps.",
                "**Pause** garde le temps qui reste. **Arrêter** met fin au décompte.",
                "[Tu peux|Vous pouvez] quitter cet écran : le minuteur continue. [Laisse|Laissez] Tovin ouvert pour entendre la fin.",
            ], "La roue dentée permet de choisir les sons, ou **Aucun son**."),
        ]),
        new("informations", "Mes infos",
        [
            new("garder-un-document", "Garder un document ou une note", ["MenuWidgetMyInfos"],
            [
                "Dans **Mes informations**, [appuie|appuyez] sur **Ajouter**.",
                "[Choisis|Choisissez] **Fichier**, **Lien** ou **Texte**, puis [ajoute ce que tu veux|ajoutez ce que vous voulez] garder.",
                "[Donne-lui|Donnez-lui] un **Nom**, puis [appuie|appuyez] sur **Enregistrer**.",
                "Pour l’ouvrir, [appuie|appuyez] sur sa tuile. Le crayon le modifie, la corbeille le supprime.",
            ], "Une photo est un **Fichier** : [ta|votre] carte d’étudiant ou le plan d’un bâtiment, par exemple."),
            new("trier-les-infos-du-campus", "Trier les infos de mon campus", ["MenuWidgetCampusInfos"],
            [
                "Dans **Infos campus**, [appuie|appuyez] sur une tuile pour ouvrir son document.",
                "Sous **Mon établissement**, l’œil barré masque un document qui ne [te|vous] sert pas.",
                "Pour le retrouver, [appuie|appuyez] sur **Voir les documents masqués**, puis sur **Remettre**.",
            ], "Avec **Ajouter**, [tu gardes ici tes|vous gardez ici vos] propres documents sur le campus."),
            new("decouvrir-des-applis", "Découvrir d’autres applis",
            ["MenuWidgetUsefullAppsOrga", "MenuWidgetUsefullAppsUnderstand", "MenuWidgetUsefullAppsCare", "MenuWidgetUsefullAppsInfos"],
            [
                "Dans **Outils**, [ouvre|ouvrez] une liste d’applis, par exemple **Applis organisation**.",
                "[Appuie|Appuyez] sur une appli. Sa page s’ouvre dans [ton|votre] navigateur : Tovin n’installe rien.",
            ], "Ces applis ne font pas partie de Tovin. Ce sont seulement des idées."),
        ]),
        new("bien-etre", "Prendre soin de moi",
        [
            new("comprendre-mon-energie", "Comprendre mon énergie", ["MenuWidgetMyEnergy", "EnergyLimits", "EventEnergy"],
            [
                "Chaque journée commence avec [ton|votre] **Énergie par jour**. [Tu la choisis|Vous la choisissez] dans **Mon énergie**.",
                "Un événement prend des points, ou en redonne. [Règle|Réglez] son **Énergie prévue** dans son onglet **Énergie**.",
                "Quand il est passé, [tu peux|vous pouvez] noter l’**Énergie ressentie**. C’est alors elle qui compte.",
                "L’accueil montre ce qu’il [te|vous] reste. Dans l’agenda, en vue **Jour**, le bouton en forme de courbe montre toute la journée.",
                "Tovin [te prévient quand tu enregistres|vous prévient quand vous enregistrez] un événement qui [te|vous] fait passer sous [ta|votre] **Réserve du jour**.",
            ], "Il n’y a pas de bon chiffre. [Essaie|Essayez] quelques jours, puis [ajuste|ajustez].", VideoSeconds: 30),
            new("faire-des-pauses", "Penser à faire des pauses", ["MenuWidgetMyEnergy", "PauseReminders"],
            [
                "Dans **Mon énergie**, [règle|réglez] les **Rappels de pause par jour**, puis [appuie|appuyez] sur **Enregistrer**.",
                "Tovin propose une pause chaque fois que [tes|vos] événements ont pris une nouvelle part de [ton|votre] énergie.",
                "Pour ne plus en recevoir, [ramène|ramenez] le curseur sur **Aucun**.",
            ], "Ces rappels arrivent tant que Tovin est ouvert. Un jour léger, il peut n’y en avoir aucun."),
            new("composer-une-ambiance", "Lancer ou composer une ambiance", ["MenuWidgetMyAmbiances"],
            [
                "Dans **Mes ambiances**, [appuie|appuyez] sur le triangle d’une ambiance. Elle tourne en boucle jusqu’à ce que [tu la fermes|vous la fermiez].",
                "Pour créer [la tienne, appuie|la vôtre, appuyez] sur **Composer une ambiance**.",
                "[Écris un **Titre**, choisis|Écrivez un **Titre**, choisissez] une image et un son, puis [appuie|appuyez] sur **Enregistrer**.",
                "Plus bas, à côté de **Sons** et d’**Images**, [tu peux ajouter tes|vous pouvez ajouter vos] propres fichiers.",
            ], "Le volume des **Ambiances** se règle dans les **Réglages** de l’accueil."),
            new("surveiller-le-bruit-et-la-lumiere", "Savoir quand le bruit ou la lumière sont trop forts",
            ["MenuWidgetNoiseLevel", "MenuWidgetLightLevel", "Sensitivity"],
            [
                "[Ouvre|Ouvrez] **Bruit autour** ou **Lumière autour**. Tovin demande le micro ou la caméra s’il en a besoin.",
                "[Règle|Réglez] le **Seuil** sur le niveau qui devient trop fort pour [toi.|vous.] Si la jauge bouge peu, [monte|montez] la **Sensibilité**.",
                "Avec la roue dentée, [choisis|choisissez] au bout de combien de temps Tovin [te|vous] prévient.",
                "Au début, l’alerte ne marche que sur cet écran. Pour l’avoir partout, [ouvre|ouvrez] la roue dentée de **Social**, puis **Notifications**.",
                "[Allume|Allumez] **Bruit trop fort** ou **Lumière trop forte**. Tovin mesure alors tant qu’il est ouvert.",
            ], "Les mesures ne sont ni gardées ni envoyées."),
            new("lire-mon-bilan", "Lire mon bilan", ["MenuWidgetActivityReport"],
            [
                "Dans **Mon bilan**, [choisis|choisissez] une durée, de **Jour** à **Année**. Les flèches changent de période.",
                "[Choisis ce que tu veux|Choisissez ce que vous voulez] regarder, par exemple **Énergie**, **Émotions** ou **Tâches**.",
                "Avec le bouclier, en haut, [tu décides|vous décidez] ce que Tovin peut compter. Cela vaut aussi pour le jardin et le compagnon.",
            ], "Un graphique vide n’est pas un échec : il n’y a simplement rien de noté pour cette période."),
            new("faire-pousser-le-jardin", "Comment pousse mon jardin", ["MenuWidgetMyGarden", "GardenWeights"],
            [
                "Le jardin suit [tes derniers jours : ton énergie, tes|vos derniers jours : votre énergie, vos] émotions et les tâches faites à temps.",
                "Avec la roue dentée, [choisis|choisissez] les critères qui comptent, leur importance et le nombre de jours, puis [appuie|appuyez] sur **Enregistrer**.",
                "Quand le score reste à 75 % ou plus, un animal s’installe chaque jour.",
                "Dans les mêmes réglages, [tu peux|vous pouvez] baisser ou couper les **Sons du jardin**.",
            ], "Ce n’est pas une note. Un jardin a ses saisons, et il repousse toujours."),
            new("prendre-du-recul", "Prendre du recul avec le compagnon", ["MenuWidgetReflexiveTime"],
            [
                "Dans **Temps de recul**, [choisis|choisissez] une période, puis [appuie|appuyez] sur **Commencer**.",
                "[Écris ce que tu veux|Écrivez ce que vous voulez]. Le compagnon est un programme : ses réponses sont automatiques.",
                "S’il propose de changer [ton|votre] agenda, rien ne se fait sans [ton|votre] **D’accord**.",
                "Avec **Écrire la synthèse**, [tu gardes ce que tu retiens. Tu la retrouves|vous gardez ce que vous retenez. Vous la retrouvez] dans **Mes synthèses**.",
            ], "Le compagnon ne remplace ni un proche ni un soignant. En cas de danger, [appelle|appelez] le **112**, ou [écris|écrivez] au **114** par SMS."),
        ]),
    ];

    /// <summary>The articles that a screen or bubble offers; none for a topic that is not known.</summary>
    public static List<HelpTopic> Of(string topic) =>
    [
        .. from section in Sections
           from article in section.Articles
           where article.Topics.Contains(topic)
           select article.Describe(section, topic),
    ];
}
