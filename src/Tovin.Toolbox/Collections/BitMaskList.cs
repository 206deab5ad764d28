namespace Tovin.Toolbox.Collections;

/// <summary>Texts that are picked by their flags.</summary>
[Serializable]
public sealed class BitMaskList : SerializableList<BitMaskItem>
{
    /// <summary>The texts that carry all these flags, in order.</summary>
    public ListContainer ContainerList(int nBit)
    {
        var container = new ListContainer();
        container.List.AddRange(List.Where(item => item.ContainsMask(nBit)).Select(item => item.sValue));
        return container;
    }
}
