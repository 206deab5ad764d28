namespace Tovin.Scenes.Atlases;

/// <summary>One picture of an atlas: its size and its corners there. It is stored turned by a quarter when U1 lies left of U0.</summary>
public sealed class GxSprite(uint nWidth, uint nHeight, int nU0, int nV0, int nU1, int nV1)
{
    private (uint width, uint height) _size = (nWidth, nHeight);
    private (int u0, int v0, int u1, int v1) _corners = (nU0, nV0, nU1, nV1);

    public void SetSize(uint nWidth, uint nHeight) => _size = (nWidth, nHeight);

    public void SetUV(int nU0, int nV0, int nU1, int nV1) => _corners = (nU0, nV0, nU1, nV1);

    public uint GetWidth() => _size.width;

    public uint GetHeight() => _size.height;

    public int GetU0() => _corners.u0;

    public int GetV0() => _corners.v0;

    public int GetU1() => _corners.u1;

    public int GetV1() => _corners.v1;

    /// <summary>Where the atlas holds a pixel of the sprite; rows count from the top in both.</summary>
    internal (int x, int y) Locate(int column, int row) =>
        _corners.u1 < _corners.u0 ? (_corners.u0 - 1 - row, _corners.v0 + column) : (_corners.u0 + column, _corners.v0 + row);
}
