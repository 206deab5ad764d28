using System.Buffers;
using Microsoft.AspNetCore.Connections;

namespace Tovin.Backend;

/// <summary>Gives the web server the runtime's buffers. Its own pools wake a worker every ten seconds to look for unused ones.</summary>
sealed class SharedBuffers : IMemoryPoolFactory<byte>
{
    public MemoryPool<byte> Create(MemoryPoolOptions? options = null) => MemoryPool<byte>.Shared;
}
