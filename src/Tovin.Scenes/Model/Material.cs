namespace Tovin.Scenes.Model;

/// <summary>A picture that a material can use.</summary>
public class Texture : SceneElement;

/// <summary>A way to draw surfaces, known by its name and by the properties that it takes.</summary>
public sealed class Shader : SceneElement
{
    private readonly string[] _properties;

    public Shader(string name, params string[] properties) => (this.name, _properties) = (name, properties);

    /// <summary>Among those that are loaded.</summary>
    public static Shader? Find(string name) => Array.Find(Scene.current.FindAllLoaded<Shader>(), shader => shader.name == name);

    public bool HasProperty(string property) => _properties.Contains(property);
}

/// <summary>A shader with values for its properties. The values outlast a change of the shader.</summary>
public sealed class Material : SceneElement
{
    private readonly Dictionary<string, ColorF> _colors = [];
    private readonly Dictionary<string, Texture?> _textures = [];

    public Material(Shader shader) => (this.shader, name) = (shader, shader.name);

    public Material(Material source) : this(source.shader) => (name, _colors, _textures) = (source.name, new(source._colors), new(source._textures));

    public Shader shader { get; set; }

    public bool HasProperty(string property) => shader.HasProperty(property);

    /// <summary>White until it is set.</summary>
    public ColorF GetColor(string property) => _colors.GetValueOrDefault(property, ColorF.white);

    public void SetColor(string property, ColorF color) => _colors[property] = color;

    public Texture? GetTexture(string property) => _textures.GetValueOrDefault(property);

    public void SetTexture(string property, Texture? texture) => _textures[property] = texture;
}
