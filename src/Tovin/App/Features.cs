using Tovin.Accounts;
using Tovin.Ambiances;
using Tovin.Calendar;
using Tovin.Documents;
using Tovin.Guides;
using Tovin.Notifications;
using Tovin.Reflective;
using Tovin.Social;
using Tovin.TodoLists;
using Tovin.Voice;
using Tovin.Wellbeing;

namespace Tovin.App;

/// <summary>What the program is made of, one line a feature. Each adds its own screens, services and data.</summary>
internal static class Features
{
    public static void AddTo(AppManager app)
    {
        CheatCodeManager.AddTo(app);
        AccountsFeature.AddTo(app);
        NotificationsFeature.AddTo(app); // the others name their pushes there
        HomeFeature.AddTo(app);
        CalendarFeature.AddTo(app);
        DocumentsFeature.AddTo(app);
        HelpFeature.AddTo(app);
        GardenFeature.AddTo(app);
        TimerFeature.AddTo(app);
        DetectionFeature.AddTo(app);
        TodoListsFeature.AddTo(app);
        WellbeingFeature.AddTo(app);
        VoiceFeature.AddTo(app);
        AmbiancesFeature.AddTo(app);
        ReflectiveFeature.AddTo(app);
        GuidesFeature.AddTo(app);
        SocialFeature.AddTo(app);
        app.Run(() => DeletedAccounts.EraseOverdueAsync(
            folders: [MonthCache.CACHE_FOLDER, RecordMic.RECORDED_WAVES_FOLDER],
            caches: [AmbianceAssetCache.CacheDir, SpriteManager.CacheDir]));
    }
}
