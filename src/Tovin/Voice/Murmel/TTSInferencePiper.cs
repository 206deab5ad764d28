/*
 * Keeps loaded models by id and runs them to turn phoneme ids into samples. CreateSession must
 * have finished for an id before GenerateAudioClip can use it. Loading, generating and unloading
 * pass through InTurnAsync, which lets one at a time onto a worker, while HasSession and
 * IsGenerating answer at once without a turn. FindFault stands apart: it opens a file only to look
 * at its inputs and keeps nothing. Both ways of opening a model go through Open, and so through
 * the one-time setup of the runtime.
 */
using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using Microsoft.ML.OnnxRuntime;
using Microsoft.ML.OnnxRuntime.Tensors;

namespace Tovin.Voice;

/// <summary>Runs the models, on workers and one thing at a time, so that none is unloaded while it computes. The one place that loads ONNX Runtime.</summary>
public sealed class TTSInferencePiper : IDisposable
{
    private const string NoTelemetry = "ORT_DISABLE_TELEMETRY";

    /// <summary>
    /// Lazy runs LoadRuntime once even when several threads ask together, and repeats its exception
    /// to later callers if it failed.
    /// </summary>
    private static readonly Lazy<OrtEnv> Runtime = new(LoadRuntime);
    private static readonly string[] Inputs = ["input", "input_lengths", "scales"];

    private readonly ConcurrentDictionary<string, (InferenceSession Model, int Speakers)> _sessions = [];
    private readonly SemaphoreSlim _generateLock = new(1, 1);
    /// <summary>
    /// Written on a worker and read from other threads without the lock. True only while a
    /// generation has its turn, not while it waits for one.
    /// </summary>
    private volatile bool _generating;

    /// <summary>Why a file is no model of a voice; none when it is one.</summary>
    public static string? FindFault(string onnxPath)
    {
        try
        {
            using var model = Open(onnxPath);
            return Inputs.All(model.InputNames.Contains) ? null : "other inputs";
        }
        catch (Exception error) when (error is OnnxRuntimeException or TypeInitializationException or DllNotFoundException)
        {
            return error.Message;
        }
    }

    public bool HasSession(string id) => _sessions.ContainsKey(id);

    public bool IsGenerating() => _generating;

    public Task CreateSession(string id, string onnxPath, int numSpeakers)
    {
        if (string.IsNullOrEmpty(id))
            throw new ArgumentException("id is required", nameof(id));
        if (string.IsNullOrEmpty(onnxPath))
            throw new ArgumentException("onnxPath is required", nameof(onnxPath));
        return InTurnAsync(() =>
        {
            // Asked inside the turn: of two calls for one id, the second finds the first one's
            // model and keeps it, even if its own path differs.
            if (HasSession(id))
                AppLog.Warning($"Session for voice {id} is already loaded.");
            else
                _sessions[id] = (Open(onnxPath), numSpeakers);
        });
    }

    public async Task<Clip> GenerateAudioClip(int[] phonemeIds, string id, PiperModelConfig? config, long? speakerId = null)
    {
        float[] samples = [];
        await InTurnAsync(() =>
        {
            _generating = true;
            samples = Run(phonemeIds, id, config?.inference, speakerId);
        });
        return new Clip(samples, 1, config?.audio?.sample_rate is >= 1 and var rate ? rate : PiperModelConfig.AudioConfig.UsualRate);
    }

    public Task DisposeSession(string id) => InTurnAsync(() => Unload(id));

    /// <summary>Does not wait for a running model: the window is closing.</summary>
    public void Dispose() => _ = InTurnAsync(() => _sessions.Keys.ToList().ForEach(Unload));

    /// <summary>The runtime reports to its maker unless the C library's environment forbids it before the first use.</summary>
    private static OrtEnv LoadRuntime()
    {
        Environment.SetEnvironmentVariable(NoTelemetry, "1");
        // Outside Windows, .NET changes only its own copy of the environment, which native code
        // does not see, so setenv is called too.
        if (!OperatingSystem.IsWindows() && SetEnvironment(NoTelemetry, "1", overwrite: 1) != 0)
            throw new InvalidOperationException("Telemetry cannot be switched off");
        var runtime = OrtEnv.Instance();
        runtime.DisableTelemetryEvents();
        return runtime;
    }

    [DllImport("libc", EntryPoint = "setenv")]
    private static extern int SetEnvironment(string name, string value, int overwrite);

    private static InferenceSession Open(string onnxPath)
    {
        _ = Runtime.Value;
        // The window keeps processors of its own, and none spins while nothing is said.
        using var options = new SessionOptions { IntraOpNumThreads = Math.Clamp(Environment.ProcessorCount / 2, 1, 4) };
        options.AddSessionConfigEntry("session.intra_op.allow_spinning", "0");
        return new InferenceSession(onnxPath, options);
    }

    private static NamedOnnxValue Input<T>(string name, T[] values, params int[] shape) =>
        NamedOnnxValue.CreateFromTensor(name, new DenseTensor<T>(values, shape));

    /// <summary>
    /// A comparison with null is false, so null, zero and negative scales all give the usual one.
    /// </summary>
    private static float OrUsual(float? scale, float usual) => scale > 0 ? scale.Value : usual;

    private float[] Run(int[] phonemeIds, string id, PiperModelConfig.InferenceConfig? given, long? speakerId)
    {
        if (!_sessions.TryGetValue(id, out var session))
            throw new InvalidOperationException($"No session for voice id '{id}'. Caller must invoke CreateSession before GenerateAudioClip.");
        var usual = PiperModelConfig.InferenceConfig.Usual;
        float[] scales =
            [OrUsual(given?.noise_scale, usual.noise_scale), OrUsual(given?.length_scale, usual.length_scale), OrUsual(given?.noise_w, usual.noise_w)];
        // One utterance per run: 12 ids give the shapes 1 by 12, 1 and 3.
        List<NamedOnnxValue> inputs =
        [
            Input("input", Array.ConvertAll(phonemeIds, phoneme => (long)phoneme), 1, phonemeIds.Length),
            Input<long>("input_lengths", [phonemeIds.Length], 1),
            Input("scales", scales, 3),
        ];
        if (session.Speakers >= 2 && session.Model.InputNames.Contains("sid")) // such a model fails without a speaker
            inputs.Add(Input<long>("sid", [speakerId ?? 0], 1));
        using var outputs = session.Model.Run(inputs);
        // Copied out before outputs is disposed at the end of the method.
        return ((DenseTensor<float>)outputs[0].AsTensor<float>()).Buffer.ToArray();
    }

    private void Unload(string id)
    {
        if (_sessions.TryRemove(id, out var session))
            session.Model.Dispose();
    }

    /// <summary>
    /// The lock does not let its holder in twice, so work must not wait for another turn. What work
    /// throws reaches the awaiter after the turn is given back.
    /// </summary>
    private async Task InTurnAsync(Action work)
    {
        await _generateLock.WaitAsync().ConfigureAwait(false);
        try
        {
            await Task.Run(work).ConfigureAwait(false);
        }
        finally
        {
            // Cleared before the release: afterwards it could wipe out the flag of the next
            // generation.
            _generating = false;
            _generateLock.Release();
        }
    }
}
