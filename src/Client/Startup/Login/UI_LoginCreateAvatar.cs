/*
 * Takes a new avatar's name through two stages. Every change of the field passes through
 * Normalise, which strips blanks and cuts what is too wide; submitting then runs OnCreatAvatar,
 * which only accepts or refuses. It does not normalise again, so it relies on the field already
 * holding the shortened text. A refusal leaves the panel open with the focus back in the field.
 */
using System.Buffers;
using Client.Api;
using Shared.Model;

namespace Client.Startup.Login;

/// <summary>Lets the player name an avatar.</summary>
[Panel(UITYPE.UI_CreateAvatar, "Game/UI/Login/UI_CreateAvatar")]
public sealed partial class UI_LoginCreateAvatar : UIBase
{
    const int ContentId = 1;
    const int Widest = 10;

    static readonly SearchValues<char> shieldStr = SearchValues.Create(
        """
        !"#$%&'()*+,-./:;<=>?@[\]^_`{|}~¤§ΘΨ—‖“”…‰※℃№←↑→↓√∟∠∧∨∮∴∵∽≈≌≡≤≥⊕⊙⊥①②③④⑤⑥⑦⑧⑨⑩⑴⑵⑶⑷⑸⑹⑺⑻⑼⑽⑾⑿⒀⒁⒂⒃⒄⒅⒆⒇
        """ + " ┌┐└┗┘┛┳╮╯╰◆◇○◎●★☆♀♂、。々《》「」【】〝〞ぁミ㊣卐︵﹃﹄！＄（）＊；＠｜～￠￡￥");

    public override void OnInit()
    {
        closeButton.Clicked = CloseUI;
        createButton.Clicked = OnCreatAvatar;
        playernameInput.Submitted = _ => OnCreatAvatar();

        // Nobody should find out afterwards that their name was cut.
        playernameInput.Changed = name => playernameInput.Text = Normalise(name);
    }

    public override void OnShow()
    {
        base.OnShow();
        playernameInput.Focus();
    }

    /// <summary>As it will be sent: without blanks, and no wider than ten letters or five Chinese characters.</summary>
    public static string Normalise(string name)
    {
        name = name.Replace(" ", "");
        int length = 0, width = 0;
        foreach (var letter in name.EnumerateRunes())
        {
            // Five Chinese characters make 10 and stay; a sixth makes 12 and is cut. An emoji of
            // two UTF-16 units counts 4 and is kept or dropped whole.
            width += letter.IsAscii ? 1 : 2 * letter.Utf16SequenceLength;
            if (width > Widest)
                break;
            length += letter.Utf16SequenceLength;
        }

        return name[..length];
    }

    public static bool FilterValue(string name) => !name.AsSpan().ContainsAny(shieldStr);

    void OnCreatAvatar()
    {
        var name = playernameInput.Text;
        // Has to come first: FilterValue finds nothing forbidden in an empty name and would let it
        // pass.
        if (name == "")
            Refuse("ChangeNameIsNull");
        else if (FilterValue(name) && Names.IsReadable(name))
            AClientApis.CreateAvatar(name, ContentId);
        else
            Refuse("PlayerInfo_ChangeName_Error_Prompt");
    }

    /// <summary>The player can go on typing.</summary>
    internal void Refuse(string key)
    {
        GameCommon.Refuse(key);
        playernameInput.Focus();
    }
}
