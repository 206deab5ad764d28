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
                "**Accueil** montre ton humeur, ton énergie du moment et tes outils.",
                "**Agenda** garde tes événements, et l’énergie qu’ils te prennent ou te donnent.",
                "**Social** réunit tes contacts, tes groupes et tes notifications.",
                "**Outils** propose tout le reste : tâches, minuteur, respiration, jardin…",
                "Si ça ne va pas, le bouton **Prévenir** de l’accueil alerte tes contacts d’urgence.",
            ], "Rien n’est obligatoire. Commence par un seul outil, celui qui te parle.", VideoSeconds: 30),
            new("choisir-mes-outils", "Choisir les outils de l’accueil", ["MenuHome", "MenuWidgets"],
            [
                "Ouvre **Outils**, puis appuie sur l’épingle, en haut.",
                "Allume les outils que tu veux voir sur l’accueil. Les autres restent dans Outils.",
                "Sur l’accueil, garde une tuile appuyée, puis fais-la glisser pour changer sa place. Au clavier : Alt et les flèches.",
            ], "La roue dentée de l’accueil ouvre les **Réglages** : apparence, langue, sons et guides."),
        ]),
        new("agenda", "Agenda",
        [
            new("ajouter-un-evenement", "Ajouter ou déplacer un événement", ["MenuAgenda"],
            [
                "Dans **Agenda**, appuie sur le bouton **+**.",
                "Écris un **Titre**, puis choisis la date, le début et la fin.",
                "Si tu veux, ajoute un **Rappel**, et règle l’**Énergie prévue** dans l’onglet **Énergie**.",
                "Appuie sur **Enregistrer**.",
                "Pour le déplacer, en vue **Jour** ou **Semaine**, garde-le appuyé puis fais-le glisser.",
            ], "Au clavier, Alt et les flèches déplacent un événement. Entrée valide, Échap annule."),
            new("ajouter-mon-emploi-du-temps", "Ajouter mon emploi du temps", ["MenuAgenda", "StudentId"],
            [
                "Dans **Agenda**, appuie sur la roue dentée, puis sur **Mes calendriers**.",
                "Appuie sur **Ajouter un calendrier**.",
                "Allume **Emploi du temps de la fac** et écris ton **Numéro étudiant**.",
                "Pour un autre calendrier, laisse ce choix éteint et colle l’**Adresse du calendrier**.",
                "Choisis un nom et une couleur, puis appuie sur **Ajouter**.",
            ], "Ce que tu changes sur un cours dans Tovin ne modifie pas le calendrier de ta fac."),
        ]),
        new("proches", "Contacts et alertes",
        [
            new("ajouter-un-contact", "Ajouter un contact et lui écrire", ["MenuSocial", "MenuContacts"],
            [
                "Dans **Social**, ouvre **Contacts**, puis appuie sur **Ajouter un contact**.",
                "Écris le nom, le pseudo ou l’e-mail de la personne, puis appuie sur la loupe.",
                "Appuie sur **Ajouter** à côté de son nom. Ta demande reste dans **En attente** jusqu’à sa réponse.",
                "Quand elle a accepté, ouvre sa fiche dans tes contacts et appuie sur **Écrire**.",
            ], "Tes contacts voient ton humeur et ta disponibilité. Tu les choisis sur l’accueil."),
            new("repondre-a-une-demande", "Répondre à une demande, ou bloquer quelqu’un", ["MenuContacts"],
            [
                "Dans **Contacts**, ouvre l’onglet **En attente**.",
                "Choisis **Accepter** ou **Refuser**. Tu peux prendre ton temps.",
                "Pour qu’un contact ne puisse plus t’écrire, ouvre sa fiche et choisis **Bloquer**.",
            ], "Pour débloquer quelqu’un, ouvre la roue dentée de **Social**, puis **Personnes bloquées**."),
            new("ajouter-un-contact-d-urgence", "Ajouter un contact d’urgence", ["MenuReferents", "InviteReferent"],
            [
                "Dans **Social**, appuie sur la roue dentée, puis sur **Contacts d’urgence**.",
                "Appuie sur **Ajouter une personne**.",
                "Si elle utilise Tovin, cherche-la dans l’appli. Elle y reçoit ta demande.",
                "Sinon, invite-la par e-mail. Avec le lien reçu, valable 7 jours, elle confirme son numéro de téléphone.",
                "Tant qu’elle est **En attente**, elle ne reçoit pas encore tes alertes.",
            ], "Parles-en avec elle un jour calme : elle saura quoi faire quand une alerte arrive."),
            new("prevenir-un-proche", "Prévenir un proche", ["MenuSocial", "MenuReferents"],
            [
                "Sur l’accueil, appuie sur **Prévenir**. Dans **Social**, c’est le bouton **Prévenir un proche**.",
                "Choisis le message qui convient, par exemple « Je ne vais pas bien ».",
                "Coche les contacts d’urgence à prévenir, puis appuie sur **Envoyer**.",
                "Tu as quelques secondes pour **Annuler**. Garde la fenêtre affichée : si tu la réduis, rien ne part.",
                "Tovin te dit ensuite si l’alerte est partie.",
            ], "Tovin n’appelle pas les secours. En cas de danger, appelle le **112**, ou écris au **114** par SMS."),
            new("faire-parler-un-message", "Faire parler un message à ma place", ["MenuWidgetPreRecordedMessages"],
            [
                "Dans **Messages prêts**, appuie sur le triangle d’un message : Tovin le dit à voix haute.",
                "Pour le montrer sans bruit, appuie sur son texte. Il s’affiche en grand.",
                "Pour ajouter le tien, choisis **Écrire** ou **Enregistrer ma voix**.",
                "Le crayon modifie un message. La corbeille le supprime.",
            ], "Le bouton en forme de personne qui parle, en haut, ouvre le **Choix de la voix**."),
        ]),
        new("organisation", "M’organiser",
        [
            new("faire-une-liste", "Faire une liste de tâches", ["MenuWidgetToDoLists"],
            [
                "Dans **Mes tâches**, ouvre l’onglet **Mes listes**.",
                "Appuie sur **Nouvelle liste de tâches**, donne-lui un nom, puis appuie sur **Enregistrer**.",
                "Dans la liste, appuie sur **Ajouter une tâche**.",
                "Coche chaque tâche quand elle est faite.",
            ], "Une liste liée à un événement se trouve dans l’onglet **Avec l’agenda**."),
            new("utiliser-un-modele", "Réutiliser une liste avec un modèle", ["MenuWidgetToDoLists"],
            [
                "Dans **Mes tâches**, ouvre l’onglet **Modèles**, puis appuie sur **Nouveau modèle de liste**.",
                "Ajoute les tâches qui reviennent souvent, comme celles pour préparer ton sac.",
                "Le jour venu, dans **Mes listes**, appuie sur **Utiliser un modèle**.",
            ], "Tu as déjà la bonne liste ? Modifie-la et choisis **En faire un modèle**."),
            new("lancer-le-minuteur", "Voir le temps qui reste", ["MenuWidgetTimeTimer"],
            [
                "Dans **Minuteur**, règle la durée sur le cadran, jusqu’à une heure. Les flèches du clavier marchent aussi.",
                "Appuie sur **Commencer**. Le disque de couleur diminue avec le temps.",
                "**Pause** garde le temps qui reste. **Arrêter** met fin au décompte.",
                "Tu peux quitter cet écran : le minuteur continue. Laisse Tovin ouvert pour entendre la fin.",
            ], "La roue dentée permet de choisir les sons, ou **Aucun son**."),
        ]),
        new("informations", "Mes infos",
        [
            new("garder-un-document", "Garder un document ou une note", ["MenuWidgetMyInfos"],
            [
                "Dans **Mes informations**, appuie sur **Ajouter**.",
                "Choisis **Fichier**, **Lien** ou **Texte**, puis ajoute ce que tu veux garder.",
                "Donne-lui un **Nom**, puis appuie sur **Enregistrer**.",
                "Pour l’ouvrir, appuie sur sa tuile. Le crayon le modifie, la corbeille le supprime.",
            ], "Une photo est un **Fichier** : ta carte d’étudiant ou le plan d’un bâtiment, par exemple."),
            new("trier-les-infos-du-campus", "Trier les infos de mon campus", ["MenuWidgetCampusInfos"],
            [
                "Dans **Infos campus**, appuie sur une tuile pour ouvrir son document.",
                "Sous **Mon établissement**, l’œil barré masque un document qui ne te sert pas.",
                "Pour le retrouver, appuie sur **Voir les documents masqués**, puis sur **Remettre**.",
            ], "Avec **Ajouter**, tu gardes ici tes propres documents sur le campus."),
            new("decouvrir-des-applis", "Découvrir d’autres applis",
            ["MenuWidgetUsefullAppsOrga", "MenuWidgetUsefullAppsUnderstand", "MenuWidgetUsefullAppsCare", "MenuWidgetUsefullAppsInfos"],
            [
                "Dans **Outils**, ouvre une liste d’applis, par exemple **Applis organisation**.",
                "Appuie sur une appli. Sa page s’ouvre dans ton navigateur : Tovin n’installe rien.",
            ], "Ces applis ne font pas partie de Tovin. Ce sont seulement des idées."),
        ]),
        new("bien-etre", "Prendre soin de moi",
        [
            new("comprendre-mon-energie", "Comprendre mon énergie", ["MenuWidgetMyEnergy", "EnergyLimits", "EventEnergy"],
            [
                "Chaque journée commence avec ton **Énergie par jour**. Tu la choisis dans **Mon énergie**.",
                "Un événement prend des points, ou en redonne. Règle son **Énergie prévue** dans son onglet **Énergie**.",
                "Quand il est passé, tu peux noter l’**Énergie ressentie**. C’est alors elle qui compte.",
                "L’accueil montre ce qu’il te reste. Dans l’agenda, en vue **Jour**, le bouton en forme de courbe montre toute la journée.",
                "Tovin te prévient quand tu enregistres un événement qui te fait passer sous ta **Réserve du jour**.",
            ], "Il n’y a pas de bon chiffre. Essaie quelques jours, puis ajuste.", VideoSeconds: 30),
            new("faire-des-pauses", "Penser à faire des pauses", ["MenuWidgetMyEnergy", "PauseReminders"],
            [
                "Dans **Mon énergie**, règle les **Rappels de pause par jour**, puis appuie sur **Enregistrer**.",
                "Tovin propose une pause chaque fois que tes événements ont pris une nouvelle part de ton énergie.",
                "Pour ne plus en recevoir, ramène le curseur sur **Aucun**.",
            ], "Ces rappels arrivent tant que Tovin est ouvert. Un jour léger, il peut n’y en avoir aucun."),
            new("composer-une-ambiance", "Lancer ou composer une ambiance", ["MenuWidgetMyAmbiances"],
            [
                "Dans **Mes ambiances**, appuie sur le triangle d’une ambiance. Elle tourne en boucle jusqu’à ce que tu la fermes.",
                "Pour créer la tienne, appuie sur **Composer une ambiance**.",
                "Écris un **Titre**, choisis une image et un son, puis appuie sur **Enregistrer**.",
                "Plus bas, à côté de **Sons** et d’**Images**, tu peux ajouter tes propres fichiers.",
            ], "Le volume des **Ambiances** se règle dans les **Réglages** de l’accueil."),
            new("surveiller-le-bruit-et-la-lumiere", "Savoir quand le bruit ou la lumière sont trop forts",
            ["MenuWidgetNoiseLevel", "MenuWidgetLightLevel", "Sensitivity"],
            [
                "Ouvre **Bruit autour** ou **Lumière autour**. Tovin demande le micro ou la caméra s’il en a besoin.",
                "Règle le **Seuil** sur le niveau qui devient trop fort pour toi. Si la jauge bouge peu, monte la **Sensibilité**.",
                "Avec la roue dentée, choisis au bout de combien de temps Tovin te prévient.",
                "Au début, l’alerte ne marche que sur cet écran. Pour l’avoir partout, ouvre la roue dentée de **Social**, puis **Notifications**.",
                "Allume **Bruit trop fort** ou **Lumière trop forte**. Tovin mesure alors tant qu’il est ouvert.",
            ], "Les mesures ne sont ni gardées ni envoyées."),
            new("lire-mon-bilan", "Lire mon bilan", ["MenuWidgetActivityReport"],
            [
                "Dans **Mon bilan**, choisis une durée, de **Jour** à **Année**. Les flèches changent de période.",
                "Choisis ce que tu veux regarder, par exemple **Énergie**, **Émotions** ou **Tâches**.",
                "Avec le bouclier, en haut, tu décides ce que Tovin peut compter. Cela vaut aussi pour le jardin et le compagnon.",
            ], "Un graphique vide n’est pas un échec : il n’y a simplement rien de noté pour cette période."),
            new("faire-pousser-le-jardin", "Comment pousse mon jardin", ["MenuWidgetMyGarden", "GardenWeights"],
            [
                "Le jardin suit tes derniers jours : ton énergie, tes émotions et les tâches faites à temps.",
                "Avec la roue dentée, choisis les critères qui comptent, leur importance et le nombre de jours, puis appuie sur **Enregistrer**.",
                "Quand le score reste à 75 % ou plus, un animal s’installe chaque jour.",
                "Dans les mêmes réglages, tu peux baisser ou couper les **Sons du jardin**.",
            ], "Ce n’est pas une note. Un jardin a ses saisons, et il repousse toujours."),
            new("prendre-du-recul", "Prendre du recul avec le compagnon", ["MenuWidgetReflexiveTime"],
            [
                "Dans **Temps de recul**, choisis une période, puis appuie sur **Commencer**.",
                "Écris ce que tu veux. Le compagnon est un programme : ses réponses sont automatiques.",
                "S’il propose de changer ton agenda, rien ne se fait sans ton **D’accord**.",
                "Avec **Écrire la synthèse**, tu gardes ce que tu retiens. Tu la retrouves dans **Mes synthèses**.",
            ], "Le compagnon ne remplace ni un proche ni un soignant. En cas de danger, appelle le **112**, ou écris au **114** par SMS."),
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
