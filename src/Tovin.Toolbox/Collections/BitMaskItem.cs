namespace Tovin.Toolbox.Collections;

/// <summary>A text that carries flags.</summary>
[Serializable]
public sealed class BitMaskItem(string sValue, int nMask)
{
    private string _sValue = sValue;
    private int _nMask = nMask;

    public string sValue
    {
        get => _sValue;
        set => _sValue = value;
    }

    public int nMask
    {
        get => _nMask;
        set => _nMask = value;
    }

    /// <summary>Whether it carries every one of these flags.</summary>
    public bool ContainsMask(int nFlags) => (nFlags & ~_nMask) == 0;
}
