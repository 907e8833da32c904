/*
 * Compares checksums, hashes and signatures with fixed values, and sends keys, codes and
 * compressed text through both directions. The fixed values protect agreement with other programs,
 * which a round trip alone would not show. The RSA test creates a fresh key pair and hands it over
 * as Base64 text, the form RSAHelper takes.
 */
using System.Security.Cryptography;
using System.Text;
using Shared.Util;

namespace Shared.Tests.Util;

public sealed class DigestTests
{
    [Theory]
    [InlineData("", 0)]
    [InlineData("CMGateRequest", 10812)]
    [InlineData("MCGateResult", 42758)]
    [InlineData("ParamUpdate", 8840)]
    public void Checksums_match_the_ids_on_the_wire(string name, int id) => Assert.Equal(id, CRC.CRC16(name));

    [Fact]
    public void Checks_a_frame()
    {
        // The checksum of 7 and 9 follows them in the frame with its high byte first. Changing 9
        // to 8 below must make the check fail.
        var crc = CRC.CRC16([7, 9], 2);
        Assert.True(CRC.Check([0, 7, 9, (byte)(crc >> 8), (byte)crc]));
        Assert.False(CRC.Check([0, 7, 8, (byte)(crc >> 8), (byte)crc]));
    }

    [Fact]
    public void Digests_match_published_values()
    {
        Assert.Equal("900150983cd24fb0d6963f7d28e17f72", MD5String.Hash32("abc"));
        Assert.Equal("900150983cd24fb0d6963f7d28e17f72", Encrypter.MD5.Encrypt("abc", 32));
        // Returns the middle 16 of the 32 digits above, without the first and last eight.
        Assert.Equal("3cd24fb0d6963f7d", Encrypter.MyMD5.Encrypt("abc", 0));
        // The character's code, 0x4E2D, does not fit in one byte.
        Assert.Throws<OverflowException>(() => Encrypter.MD5.Encrypt("中", 32));
        Assert.Equal("BA7816BF8F01CFEA414140DE5DAE2223B00361A396177A9CB410FF61F20015AD", RSAHelper.sha256("abc"));

        const string text = "The quick brown fox jumps over the lazy dog";
        // Both calls give the same 20 bytes, first as hex digits and then as Base64: de7c9b
        // becomes 3nyb.
        Assert.Equal("de7c9b85b8b78aa6bc8a7a36f70a90701c9db4d9", SignHelper.hash_hmac(text, "key"));
        Assert.Equal("3nybhbi3iqa8ino29wqQcBydtNk=", SignHelper.HmacSha1(text, "key"));
    }

    [Fact]
    public void Signs_and_decrypts_with_keys_as_text()
    {
        using var rsa = RSA.Create(1024);
        var privateKey = Convert.ToBase64String(rsa.ExportPkcs8PrivateKey());
        var publicKey = Convert.ToBase64String(rsa.ExportSubjectPublicKeyInfo());

        var signature = RSAHelper.Sign("pay 5", privateKey);
        Assert.True(RSAHelper.verify("pay 5", signature, publicKey));
        Assert.False(RSAHelper.verify("pay 6", signature, publicKey));

        // The first block ends inside the last character; 72 bytes of a cut block follow.
        var text = Encoding.UTF8.GetBytes("gift 中");
        // A 1024-bit key makes blocks of 128 bytes, so the 72 extra bytes are no whole block and
        // must be ignored. The decrypted bytes must be joined before they are decoded as UTF-8, or
        // the split character would be lost.
        byte[] blocks = [.. rsa.Encrypt(text[..^1], RSAEncryptionPadding.Pkcs1), .. rsa.Encrypt(text[^1..], RSAEncryptionPadding.Pkcs1), .. new byte[72]];
        Assert.Equal("gift 中", RSAHelper.decryptData(Convert.ToBase64String(blocks), privateKey));

        // This method takes the PKCS#1 form of the key, while Sign and decryptData above are given
        // PKCS#8.
        Assert.Equal(rsa.ExportParameters(true).D,
            RSAHelper.ConvertFromPrivateKey(Convert.ToBase64String(rsa.ExportRSAPrivateKey())).D);
        // Public key data is answered with null, not with an exception.
        Assert.Null(RSAHelper.DecodePemPrivateKey(publicKey));
        Assert.Equal("pem file content is incorrect.",
            Assert.Throws<ArgumentException>(() => RSAHelper.ConvertFromPublicKey("AAAA")).Message);
    }

    [Fact]
    public void Codes_show_a_typing_error()
    {
        var code = EncryptCode.GetEncryptCode(12, 6);
        Assert.True(EncryptCode.DetectEncryptCode(code, 6));
        // Swaps the last character for a different one: an A becomes B, anything else becomes A.
        Assert.False(EncryptCode.DetectEncryptCode(code[..^1] + (code[^1] == 'A' ? 'B' : 'A'), 6));
        Assert.True(EncryptCode.DetectEncryptCode(EncryptCode.GetEncryptCode(4, 4), 4));
    }

    [Theory]
    [InlineData("")]
    [InlineData("中文 and more")]
    public void Compressed_text_comes_back(string text) =>
        Assert.Equal(text, GZipCompress.GZipDecompressString(GZipCompress.GZipCompressString(text)));
}
