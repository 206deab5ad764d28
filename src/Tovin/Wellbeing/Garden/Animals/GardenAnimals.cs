namespace Tovin.Wellbeing;

/// <summary>The animals of the last stage, in the order in which they move in. At first there is none.</summary>
public sealed class GardenAnimals
{
    private readonly SceneNode[] _animals;

    public GardenAnimals(SceneNode[] animals)
    {
        _animals = animals;
        SetVisibleCount(0);
    }

    public int SlotCount => _animals.Length;

    public void SetVisibleCount(int count)
    {
        for (var i = 0; i < _animals.Length; i++)
            _animals[i].active = i < count;
    }
}
