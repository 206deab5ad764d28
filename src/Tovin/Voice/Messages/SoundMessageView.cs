namespace Tovin.Voice;

/// <summary>The tile of a recorded message: a sound that can be renamed and deleted.</summary>
public class SoundMessageView : SoundView
{
    private readonly MessageFace _face = new();

    public SoundMessageView()
    {
        _head.Children[^1] = _face;
        _face.onEditClicked += () => Raise(SoundViewEvent.EDIT);
        _face.onDeleteClicked += () => Raise(SoundViewEvent.DELETE);
    }

    public override AudioVolumes.Channel channel => AudioVolumes.Channel.Voice;

    public override void SetText(string? text)
    {
        base.SetText(text);
        _player.title = _face.Show(text, "SoundMessageView_Unnamed");
    }
}
