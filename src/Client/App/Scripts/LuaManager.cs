using Engine.Motion;
using Engine.Scene;
using MoonSharp.Interpreter;
using Shared.Util;

namespace Client.App.Scripts;

/// <summary>
/// The game's scripts. They hear of panels and events and may open windows, but reach nothing outside the game: only the
/// types in <see cref="LuaTypes"/>, no files, no processes. A script that fails or does not end costs only the call that it
/// was in.
/// </summary>
public sealed class LuaManager : Singleton<LuaManager>
{
    const string Entry = "main";

    /// <summary>Scripts may open windows, of which other scripts hear, and so on.</summary>
    const int MostNested = 10;

    readonly LuaWatch watch = new();
    readonly Dictionary<string, DynValue> modules = [];
    Script? luaEnv;
    Closure? openWindows;
    Closure? closeWindows;
    Closure? closeAllWindows;
    Closure? protocol;
    int nested;

    /// <summary>Starts the scripts anew. The game goes on without them if their entry is missing or fails.</summary>
    public void Init()
    {
        Close();
        LuaTypes.Register();
        luaEnv = new Script(CoreModules.Preset_HardSandbox | CoreModules.Coroutine | CoreModules.ErrorHandling | CoreModules.Metatables);
        luaEnv.AttachDebugger(watch);
        LuaWatch.Guard(luaEnv.Globals.Get("string").Table);
        luaEnv.Options.DebugPrint = static text => AOutput.Log(text);
        LuaTypes.AddTo(luaEnv);
        luaEnv.Globals["require"] = (Func<string, DynValue>)DoString;
        Guard(Entry, () => DoString(Entry));
        (openWindows, closeWindows) = (Find("OpenWindows"), Find("CloseUI"));
        (closeAllWindows, protocol) = (Find("CloseAll"), Find("onProtocol"));
    }

    public void Close()
    {
        (luaEnv, openWindows, closeWindows, closeAllWindows, protocol) = (null, null, null, null, null);
        modules.Clear();
    }

    /// <summary>Runs a script once and returns what it returned, then and at every later call.</summary>
    public DynValue DoString(string file)
    {
        if (modules.TryGetValue(file, out var known))
            return known;

        // Two scripts may ask for each other.
        modules[file] = DynValue.Nil;
        var script = RuntimeCommon.GetLuaBuffer(file) ?? throw new ScriptRuntimeException($"There is no script {file}");
        return modules[file] = Running.DoString(RuntimeCommon.GetStringByBuffer(script), codeFriendlyName: file);
    }

    /// <summary>Calls a global function, if the scripts define it.</summary>
    public void CallFunction(string function, params object?[] args) => Call(Find(function), function, args);

    /// <summary>Calls a function of a table, if it has it.</summary>
    public void CallMemberOnce(Table self, string funcname) => Call(self.Get(funcname).Function, funcname);

    /// <param name="luaClass">The panel's name among the scripts.</param>
    public void OnOpenWindows(string luaClass, Node panel) => Call(openWindows, "OpenWindows", luaClass, panel);

    public void OnCloseWindows(string luaClass) => Call(closeWindows, "CloseUI", luaClass);

    public void OnCloseAllWindows() => Call(closeAllWindows, "CloseAll");

    public void OnProtocol(string sEventName, object?[] args) => Call(protocol, "onProtocol", sEventName, args);

    /// <returns>False when it failed.</returns>
    internal bool Call(Closure? function, string name, params object?[] args) => function is null || Guard(name, () => function.Call(args));

    /// <summary>A script's function as a routine. It waits with coroutine.yield(seconds), or without a number for the next frame.</summary>
    internal IEnumerator<Wait> Steps(DynValue function)
    {
        var steps = function.Function.OwnerScript.CreateCoroutine(function).Coroutine;
        var pause = DynValue.Nil;
        while (Guard("routine", () => pause = steps.Resume()) && steps.State != CoroutineState.Dead)
            yield return pause.CastToNumber() is { } seconds ? Wait.Seconds((float)seconds) : Wait.NextFrame;
    }

    Script Running => luaEnv ?? throw new InvalidOperationException("The scripts have not started");

    Closure? Find(string function) => luaEnv?.Globals.Get(function).Function;

    bool Guard(string name, Action call)
    {
        if (nested == MostNested)
            throw new ScriptRuntimeException($"{name} is called from within itself");
        if (nested++ == 0)
            watch.Begin();
        try
        {
            call();
            return true;
        }
        catch (InterpreterException error)
        {
            AOutput.LogError($"Script {name}: {error.DecoratedMessage ?? error.Message}");
            return false;
        }
        catch (Exception error) when (nested == 1)
        {
            // Errors of the game arrive as the script's own. This one is the interpreter's, whose stack stays full.
            AOutput.LogError($"Script {name}: {error.Message} Scripts rest until the game starts anew.");
            Close();
            return false;
        }
        finally
        {
            nested--;
        }
    }
}
