namespace Tovin.Toolbox.Objects;

/// <summary>A common ancestor for plain classes built on the toolkit.</summary>
public class CommonToolsBase;
