/*
 * Checks helpers of the server one by one, without a game world: session and check codes, JSON
 * answers, an HTTP server and a UDP socket on the local machine, and two readers of tables. The
 * network tests take their port from FreePort and talk to themselves over it. The table tests
 * write their input to one temporary file and read it back through the class under test, whose
 * results must show how gaps, surplus cells and bad numbers are treated.
 */
using System.Collections.Concurrent;
using System.Net.Sockets;
using Server.Data;
using Server.Net;
using Server.Web;
using Testing;
using Xunit;

namespace Game.Tests.Server;

/// <summary>What a host of the server can use beside the game: codes, texts for web services, endpoints and plain tables.</summary>
public sealed class ServiceTests : IDisposable
{
    /// <summary>
    /// GetTempFileName creates the file at once, so there is one to delete even after tests that
    /// never write to it.
    /// </summary>
    readonly string file = Path.GetTempFileName();

    public void Dispose() => File.Delete(file);

    /// <summary>
    /// Codes for the numbers -5 to 64 are all tried at one moment, and only those up to 2 away
    /// hold. At 0 the codes of 58 and 59 stand in for -2 and -1; at 59 those of 60 and 61 hold as
    /// they are. Order is needed because the range yields its hits ascending.
    /// </summary>
    [Theory]
    [InlineData(0, new[] { 0, 59, 58, 1, 2 })]
    [InlineData(59, new[] { 59, 58, 57, 60, 61 })]
    public void A_session_code_holds_for_a_while(int now, int[] accepted) =>
        Assert.Equal(accepted.Order(), Enumerable.Range(-5, 70).Where(number => ASessionGenerator.check_session(ASessionGenerator.generate(7, "bram", number), 7, "bram", now, 2, 60)));

    [Fact]
    public void A_mistyped_code_is_noticed()
    {
        // With fifty codes, a check that notices a change only by luck will hardly pass.
        for (var i = 0; i < 50; i++)
        {
            var code = AWebUtils.GetEncryptCode(12, 4);
            Assert.Equal(12, code.Length);
            Assert.True(AWebUtils.DetectEncryptCode(code, 4));
            // Index 8 is the first of the last four characters. The replacement always differs
            // from what stood there: an 'a' becomes 'b', anything else 'a'.
            Assert.False(AWebUtils.DetectEncryptCode(code[..8] + (code[8] == 'a' ? 'b' : 'a') + code[9..], 4));
        }

        // A length below the second argument is raised to it: 3 becomes 4.
        Assert.Equal(4, AWebUtils.GetEncryptCode(3, 4).Length);
    }

    [Fact]
    public void Texts_of_strangers_stay_texts_in_an_answer()
    {
        // The number of arguments decides: none gives code 0, one is the code itself, two add a
        // key and value to code 0, and three are refused.
        Assert.Equal("""{"err":"0"}""", AWebUtils.OnGetJsonError());
        Assert.Equal("""{"err":"3"}""", AWebUtils.OnGetJsonError("3"));
        Assert.Equal("invalid param count", AWebUtils.OnGetJsonError("a", "b", "c"));
        Assert.Equal("""{"err":"0","list":[{"name":"Nix"}]}""", AWebUtils.OnGetJsonError("list", AWebUtils.ToJsonArray([["name", "Nix"]])));
        Assert.Equal("""{"hero":{"id":"1"}}""", AWebUtils.ToJson("hero", AWebUtils.ToJson("id", "1")));
        // This value begins like an object but is not valid JSON, so it has to be quoted as a
        // whole, and its "err" cannot become a key of the answer. The space before the closing
        // quotes only lets the raw literal end, and TrimEnd removes it.
        Assert.Equal("""{"say":"{ho \"ho\",\"err\":\"1\""}""", AWebUtils.ToJson("say", """{ho "ho","err":"1" """.TrimEnd()));
    }

    [Fact]
    public async Task Requests_below_the_api_path_come_back()
    {
        var port = FreePort.Find();
        using var server = new AHttpServer();
        server.Init(port);

        // One who announces a body and sends none keeps nobody waiting.
        using var silent = new TcpClient("127.0.0.1", port);
        // The connection stays open until the test ends, so the requests below must be answered
        // while this one still waits for its 9 bytes.
        await silent.GetStream().WriteAsync("POST /api/ HTTP/1.1\r\nHost: localhost\r\nContent-Length: 9\r\n\r\n"u8.ToArray(), TestContext.Current.CancellationToken);

        var address = $"http://127.0.0.1:{port}/api/echo";
        Assert.Equal("ahoy", await Task.Run(() => AWebUtils.OnWebRequestPost(address, "ahoy", "text/plain"), TestContext.Current.CancellationToken));
        Assert.Equal("", await Task.Run(() => AWebUtils.OnWebRequestGet(address, "", null), TestContext.Current.CancellationToken));
        Assert.Throws<HttpRequestException>(() => AWebUtils.OnWebRequestGet($"http://127.0.0.1:{port}/elsewhere"));
    }

    [Fact]
    public void Datagrams_arrive_and_a_second_start_changes_nothing()
    {
        var port = FreePort.Find();
        using var socket = new AUDPSocket();
        using var received = new BlockingCollection<string>();
        socket.Start(port, (_, bytes) => received.Add(System.Text.Encoding.UTF8.GetString(bytes)));
        // Had this start replaced the receiver with null, the text sent below would never reach
        // the collection.
        socket.Start(port, null);

        socket.SendTo("127.0.0.1", port, "灯");
        Assert.True(received.TryTake(out var text, TimeSpan.FromSeconds(10)));
        Assert.Equal("灯", text);
    }

    [Fact]
    public void A_spreadsheet_is_read_by_its_columns()
    {
        // The sheet without a table must be passed over. In the second row ss:Index="2" leaves the
        // first column empty, and the cells at 5 and 6 lie beyond the three columns declared, so
        // they are dropped.
        File.WriteAllText(file, """
            <?xml version="1.0"?>
            <Workbook xmlns="urn:schemas-microsoft-com:office:spreadsheet" xmlns:ss="urn:schemas-microsoft-com:office:spreadsheet">
              <Worksheet ss:Name="Notes" />
              <Worksheet ss:Name="Prices">
                <Table ss:ExpandedColumnCount="3">
                  <Column ss:Width="80" />
                  <Row><Cell><Data ss:Type="Number">7</Data></Cell><Cell /><Cell><Data ss:Type="String">rope</Data></Cell></Row>
                  <Row><Cell ss:Index="2"><Data ss:Type="Number">1.5</Data></Cell><Cell ss:Index="5"><Data>far out</Data></Cell><Cell><Data>farther</Data></Cell></Row>
                </Table>
              </Worksheet>
            </Workbook>
            """);

        var sheet = new CExcelReader();
        Assert.True(sheet.ReadFromFile(file));
        Assert.Equal((2u, 3u), (sheet.RowNum, sheet.ColumnNum));
        Assert.Equal((7, null, "rope"), (sheet.RowAt(0).Atoi(0), sheet.RowAt(0).StringAt(1), sheet.RowAt(0).StringAt(2)));
        Assert.Equal((null, 1.5f, null), (sheet.RowAt(1).StringAt(0), sheet.RowAt(1).Atof(1), sheet.RowAt(1).StringAt(2)));
        // A missing cell reads as null text, but asking it for a number throws instead of giving
        // 0.
        Assert.Throws<FormatException>(() => sheet.RowAt(1).Atoi(0));
    }

    [Fact]
    public void A_loader_makes_records_of_the_rows_that_have_an_id()
    {
        // The heading and the blank line must yield no record. Quotes around a text are taken off,
        // and "cheap", which is no number, becomes -1.
        File.WriteAllText(file, "id\tname\tprice\r\n\r\n7\t\"lamp\"\t12\r\n8\toil\tcheap\r\n");
        var wares = new Wares();
        wares.Load(file);
        wares.Init();

        Assert.Equal([("lamp", 12), ("oil", -1)], wares.AllData.Select(ware => (ware.Name, ware.Price)));
        Assert.Equal("lamp", wares.OnGetData(7)?.Name);
        wares.OnClear();
        Assert.Empty(wares.AllData);
    }

    sealed class Ware : DataBase
    {
        public required string Name { get; init; }
        public int Price { get; init; }
    }

    /// <summary>
    /// Init turns the rows in m_Datas into records, so Load has to come first. Columns are taken by
    /// position: id, name, price.
    /// </summary>
    sealed class Wares : SingletonDataLoader<Wares, Ware>
    {
        public override void Init()
        {
            for (var row = 0; row < m_Datas.Count; row++)
                if (IsRowValid(row))
                    OnAddData(new() { id = GetIntValue(row, 0), Name = GetStringValue(row, 1), Price = GetIntValue(row, 2) });
        }
    }
}
