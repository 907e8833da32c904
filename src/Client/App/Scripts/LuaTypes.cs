using System.Reflection;
using Client.Api;
using Client.Modules;
using Engine.Motion;
using Engine.Scene;
using Engine.Ui;
using Microsoft.Xna.Framework;
using MoonSharp.Interpreter;
using MoonSharp.Interpreter.Interop;
using MoonSharp.Interpreter.Interop.BasicDescriptors;
using MoonSharp.Interpreter.Interop.RegistrationPolicies;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.App.Scripts;

/// <summary>The scripts' world. What is not named here they can neither make, nor read, nor call.</summary>
static class LuaTypes
{
    /// <summary>Known to scripts under their own names.</summary>
    static readonly Type[] Named =
    [
        typeof(AAvatarCommon), typeof(AClientApis), typeof(AItemDataManager), typeof(ApiDateTime), typeof(BackPakageData), typeof(Button), typeof(Color),
        typeof(DataManager), typeof(DataSecondButton), typeof(Ease), typeof(EventBase), typeof(ExpeditionData), typeof(ForMationData),
        typeof(FriendsData), typeof(GameCommon), typeof(GameMain), typeof(HeroItem), typeof(HeroTeamData), typeof(Image), typeof(Int2), typeof(ItemBase), typeof(ItemCommon), typeof(Label), typeof(LanguageManager),
        typeof(LuaBehaviour), typeof(LuaUtils), typeof(NodeTweens), typeof(ParamNameDefs), typeof(PlayerData), typeof(PlayerResourceData),
        typeof(RedTipsManager), typeof(Repeat), typeof(ResourceType), typeof(Slider), typeof(SoundManager), typeof(TipsType), typeof(UEvents),
        typeof(UIManager), typeof(UIPropertyData), typeof(UIRedTipsItem), typeof(UITYPE), typeof(UI_StoryContent), typeof(Vector2), typeof(Vector3),
        typeof(ViewManager),
    ];

    /// <summary>Only handed to scripts by others.</summary>
    static readonly Type[] Nameless = [typeof(AAvatarClient), typeof(DateTime), typeof(HeroInfoData), typeof(Node), typeof(Routine), typeof(TimeSpan), typeof(Tween)];

    /// <summary>Credentials and the way out of the game's own world.</summary>
    static readonly string[] Hidden =
    [
        nameof(GetType), nameof(GameMain.token), nameof(GameMain.parameter), nameof(GameMain.parameter2), nameof(GameMain.userName), nameof(AClientApis._token),
        nameof(GameMain.ip), nameof(GameMain.port), nameof(GameMain.serverListUrl), nameof(GameMain.tableManager),
        nameof(UIManager.Assets), nameof(UIManager.Attach), nameof(Component.Stage),
    ];

    static readonly Lock gate = new();
    static bool isRegistered;

    public static void Register()
    {
        lock (gate)
        {
            if (isRegistered)
                return;
            UserData.RegistrationPolicy = new DataOnly();

            // Compiled calls would change a copy of a small value, such as an Int2.
            foreach (var type in Named.Concat(Nameless))
                UserData.RegisterType(type, type.IsValueType ? InteropAccessMode.Reflection : InteropAccessMode.Default);
            UserData.RegisterExtensionType(typeof(NodeTweens));
            var converters = Script.GlobalOptions.CustomConverters;
            converters.SetScriptToClrCustomConversion(DataType.Function, typeof(Action), static f => (Action)(() => Run(f)));
            converters.SetScriptToClrCustomConversion(DataType.Function, typeof(IEnumerator<Wait>), static f => LuaManager.Instance.Steps(f));
            converters.SetClrToScriptCustomConversion<System.Numerics.Vector2>(static (_, point) => UserData.Create((Vector2)point));
            converters.SetClrToScriptCustomConversion<System.Numerics.Vector3>(static (_, point) => UserData.Create((Vector3)point));
            AddCallback<float>();
            AddCallback<int>();
            AddCallback<string>();
            AddCallback<ItemCommon>();
            AddList<int>();
            AddList<DataSecondButton>();

            // Without these a call with counts finds the one that takes none, or loses them.
            foreach (var counts in new[] { typeof(IEnumerable<KeyValuePair<int, int>>), typeof(IReadOnlyCollection<KeyValuePair<int, int>>), typeof(IReadOnlyDictionary<int, int>) })
                converters.SetScriptToClrCustomConversion(DataType.Table, counts, static table => table.ToObject<Dictionary<int, int>>());
            converters.SetScriptToClrCustomConversion(DataType.Table, typeof(IReadOnlyCollection<ParamUpdate>), static settings => Settings(settings.Table));
            isRegistered = true;
        }
    }

    public static void AddTo(Script script)
    {
        foreach (var type in Named)
            script.Globals[type.Name] = type.IsEnum ? Values(script, type) : UserData.CreateStatic(type);
    }

    static void AddCallback<T>() =>
        Script.GlobalOptions.CustomConverters.SetScriptToClrCustomConversion(DataType.Function, typeof(Action<T>), static f => (Action<T>)(value => Run(f, value)));

    static void AddList<T>() =>
        Script.GlobalOptions.CustomConverters.SetScriptToClrCustomConversion(DataType.Table, typeof(IReadOnlyList<T>), static list => list.ToObject<List<T>>());

    /// <summary>Values by the names of their parameters.</summary>
    static ParamUpdate[] Settings(Table values) =>
        [.. values.Pairs.Select(static pair => new ParamUpdate { paramHash = ParamNameDefs.GetIndex(pair.Key.CastToString()), paramValue = pair.Value.CastToString() })];

    static void Run(DynValue function, params object?[] args) => LuaManager.Instance.Call(function.Function, "callback", args);

    static DynValue Values(Script script, Type type)
    {
        var table = new Table(script);
        foreach (var value in Enum.GetValues(type))
            table[value.ToString()] = Convert.ToDouble(value, System.Globalization.CultureInfo.InvariantCulture);
        return DynValue.NewTable(table);
    }

    /// <summary>Tables, rows and packets hold nothing but data, so scripts may read whichever they are given.</summary>
    sealed class DataOnly : IRegistrationPolicy
    {
        public IUserDataDescriptor HandleRegistration(IUserDataDescriptor newDescriptor, IUserDataDescriptor oldDescriptor)
        {
            if (newDescriptor is not DispatchingUserDataDescriptor members)
                return newDescriptor ?? oldDescriptor;
            foreach (var name in Hidden)
                members.RemoveMember(name);
            // The interpreter leaves out the static members that a type inherits.
            if (members.Type.BaseType?.GetProperty("Instance") is { } instance)
                members.AddMember(instance.Name, new PropertyMemberDescriptor(instance, InteropAccessMode.Reflection));

            // Nor does it look for extensions any more once somebody has asked for a name that is not there.
            if (members.Type == typeof(Node))
                foreach (var name in typeof(NodeTweens).GetMethods(BindingFlags.Public | BindingFlags.Static).Select(static method => method.Name).Distinct())
                    members.AddMember(name, new OverloadedMethodMemberDescriptor(name, members.Type));
            return new Guarded(members);
        }

        public bool AllowTypeAutoRegistration(Type type) =>
            type.IsAssignableTo(typeof(ZOR_Table_Base)) || type.IsAssignableTo(typeof(ZOR_Data_Base)) || type.IsAssignableTo(typeof(PacketBase))
            || type.IsGenericType && type.GetGenericTypeDefinition() == typeof(KeyValuePair<,>);
    }

    /// <summary>Makes errors of the game errors of the script that caused them, after which alone the interpreter can go on.</summary>
    sealed class Guarded(DispatchingUserDataDescriptor members) : IUserDataDescriptor
    {
        public string Name => members.Name;
        public Type Type => members.Type;

        public DynValue Index(Script script, object obj, DynValue index, bool isDirectIndexing) =>
            Callable(Try(() => members.Index(script, obj, index, isDirectIndexing)));

        public bool SetIndex(Script script, object obj, DynValue index, DynValue value, bool isDirectIndexing) =>
            Try(() => members.SetIndex(script, obj, index, value, isDirectIndexing));

        public string AsString(object obj) => Try(() => members.AsString(obj));

        public DynValue MetaIndex(Script script, object obj, string metaname) => Callable(Try(() => members.MetaIndex(script, obj, metaname)));

        public bool IsTypeCompatible(Type type, object obj) => members.IsTypeCompatible(type, obj);

        static DynValue Callable(DynValue? member)
        {
            if (member is not { Type: DataType.ClrFunction, Callback: { ClrCallback: var call, Name: var name } })
                return member!;
            return DynValue.NewCallback((context, arguments) => Try(() => call(context, arguments)), name);
        }

        static T Try<T>(Func<T> use)
        {
            try
            {
                return use();
            }
            catch (Exception error) when (error is not InterpreterException)
            {
                throw new ScriptRuntimeException(error.InnerException ?? error);
            }
        }
    }
}
