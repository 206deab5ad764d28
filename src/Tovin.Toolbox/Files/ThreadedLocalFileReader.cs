using Tovin.Foundation;

namespace Tovin.Toolbox.Files;

/// <summary>The job that reads one file.</summary>
public class ThreadedLocalFileReader(string localPath) : ThreadedJob
{
    private byte[]? _datas;

    /// <summary>Null until the job is done, and when the file cannot be read.</summary>
    public byte[]? datas => IsDone ? _datas : null;

    protected override void ThreadFunction() => _datas = Addresses.ReadFile(localPath);

    protected override void OnFinished()
    {
        if (_datas is null)
            AppLog.Error($"Could not read bytes at local path : {localPath}");
    }
}
