using Tovin.Accounts;

namespace Tovin.Wellbeing;

/// <summary>What is seen of a garden.</summary>
public sealed record GardenLook(int scorePercent, string visualState, int animals, int fountainFlow)
{
    public static GardenLook Of(GardenState? state) =>
        new(state?.ScorePercent ?? 0, state?.VisualState ?? GardenState.VISUAL_STATE_NORMAL, state?.Animals ?? 0, state?.FountainFlow ?? 0);

    public bool HasSamePicture(GardenLook other) =>
        GardenStage.OfScore(scorePercent) == GardenStage.OfScore(other.scorePercent) && animals == other.animals && fountainFlow == other.fountainFlow;
}

/// <summary>The user's garden as it was last seen on this computer, so that it can be shown before the server answers, or without it.</summary>
public sealed class LastGarden(Account account) : IAccountData
{
    public Signal onChanged { get; } = new();

    /// <summary>False until the server has once told this computer how the garden stands.</summary>
    public bool isKnown => PlayerPrefs.HasKey(scoreKey);

    public GardenLook look
    {
        get => new(
            PlayerPrefs.GetInt(scoreKey),
            PlayerPrefs.GetString(visualStateKey, GardenState.VISUAL_STATE_NORMAL),
            PlayerPrefs.GetInt(animalsKey),
            PlayerPrefs.GetInt(flowKey));
        set
        {
            if (isKnown && value == look)
                return;
            PlayerPrefs.SetInt(scoreKey, value.scorePercent);
            PlayerPrefs.SetString(visualStateKey, value.visualState);
            PlayerPrefs.SetInt(animalsKey, value.animals);
            PlayerPrefs.SetInt(flowKey, value.fountainFlow);
            PlayerPrefsExt.SetDirty();
            onChanged.Raise();
        }
    }

    private string scoreKey => account.KeyOf("garden_last_score_percent");

    private string visualStateKey => account.KeyOf("garden_last_visual_state");

    private string animalsKey => account.KeyOf("garden_last_animals");

    private string flowKey => account.KeyOf("garden_last_fountain_flow");

    /// <summary>Only on a computer that has never seen the garden, for its tile. Afterwards the server is asked when it is opened.</summary>
    public async Task LoadAsync()
    {
        if (isKnown)
            return;
        var state = await new WebServiceApiGardenState().ReadAsync();
        if (state != null && !account.hasEnded && !isKnown)
            look = GardenLook.Of(state);
    }
}
