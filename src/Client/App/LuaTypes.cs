using Client.Api;
using Client.Modules;
using Client.Ui.Core;
using Engine.Drawing;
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

namespace Client.App;

/// <summary>The scripts' world. What is not named here they can neither make, nor read, nor call.</summary>
static class LuaTypes
{
    /// <summary>Known to scripts under their own names.</summary>
    static readonly Type[] Named =
    [
        typeof(AClientApis), typeof(AItemDataManager), typeof(ApiDateTime), typeof(BackPakageData), typeof(Button), typeof(Color),
        typeof(DataManager), typeof(DataSecondButton), typeof(Ease), typeof(EventBase), typeof(FriendsData), typeof(GameCommon), typeof(GameMain),
        typeof(Image), typeof(Int2), typeof(ItemBase), typeof(Label), typeof(LanguageManager), typeof(LuaBehaviour), typeof(LuaUtils),
        typeof(NodeTweens), typeof(ParamNameDefs), typeof(PlayerResourceData), typeof(RedTipsManager), typeof(ResourceType), typeof(Slider),
        typeof(SoundManager), typeof(TipsType), typeof(UEvents), typeof(UIManager), typeof(UIRedTipsItem), typeof(UITYPE), typeof(Vector2), typeof(Vector3),
        typeof(ViewManager),
    ];

    /// <summary>Only handed to scripts by others.</summary>
    static readonly Type[] Nameless = [typeof(AAvatarClient), typeof(DateTime), typeof(Node), typeof(TimeSpan), typeof(Tween)];

    /// <summary>Credentials and the way out of the game's own world.</summary>
    static readonly string[] Hidden =
    [
        nameof(GetType), nameof(GameMain.token), nameof(GameMain.parameter), nameof(GameMain.parameter2), nameof(GameMain.tableManager), nameof(AClientApis._token),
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
            foreach (var type in Named.Concat(Nameless))
                UserData.RegisterType(type);
            var converters = Script.GlobalOptions.CustomConverters;
            converters.SetScriptToClrCustomConversion(DataType.Function, typeof(Action), static f => (Action)(() => Run(f)));
            converters.SetScriptToClrCustomConversion(DataType.Function, typeof(Action<float>), static f => (Action<float>)(number => Run(f, number)));
            converters.SetScriptToClrCustomConversion(DataType.Function, typeof(Action<string>), static f => (Action<string>)(text => Run(f, text)));
            isRegistered = true;
        }
    }

    public static void AddTo(Script script)
    {
        foreach (var type in Named)
            script.Globals[type.Name] = type.IsEnum ? Values(script, type) : UserData.CreateStatic(type);
    }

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
            if (newDescriptor is DispatchingUserDataDescriptor members)
                foreach (var name in Hidden)
                    members.RemoveMember(name);
            return newDescriptor ?? oldDescriptor;
        }

        public bool AllowTypeAutoRegistration(Type type) =>
            type.IsAssignableTo(typeof(ZOR_Table_Base)) || type.IsAssignableTo(typeof(ZOR_Data_Base)) || type.IsAssignableTo(typeof(PacketBase));
    }
}
