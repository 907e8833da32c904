/*
 * Signs, verifies and decrypts text with RSA, creating a key object for each call and disposing of
 * it afterwards. Sign, decrypt and decryptData load their key through PrivateKey, which expects
 * PKCS#8. verify goes through ConvertFromPublicKey, which expects a SubjectPublicKeyInfo. Text is
 * turned into bytes as UTF-8 throughout, so both sides of a signature must do the same.
 */
using System.Security.Cryptography;
using System.Text;

namespace Shared.Util;

/// <summary>Signatures and decryption with PKCS#1 padding. Keys are passed as the Base64 text of their DER form.</summary>
public static class RSAHelper
{
    /// <summary>
    /// Action and Func cannot express the out parameter of the import methods.
    /// </summary>
    delegate void Import(ReadOnlySpan<byte> source, out int bytesRead);

    public static string Sign(string content, string privateKey)
    {
        using var rsa = PrivateKey(privateKey);
        var signature = rsa.SignData(Encoding.UTF8.GetBytes(content), HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1);
        return Convert.ToBase64String(signature);
    }

    /// <summary>
    /// A signature that does not match gives false, but a signature that is not Base64 or an
    /// unreadable key throws.
    /// </summary>
    public static bool verify(string content, string signedString, string publicKey)
    {
        using var rsa = RSA.Create(ConvertFromPublicKey(publicKey));
        return rsa.VerifyData(Encoding.UTF8.GetBytes(content), Convert.FromBase64String(signedString),
            HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1);
    }

    /// <summary>
    /// Takes a single block, as long as the key's modulus; decryptData handles longer input.
    /// </summary>
    public static string decrypt(byte[] data, string privateKey)
    {
        using var rsa = PrivateKey(privateKey);
        return Encoding.UTF8.GetString(rsa.Decrypt(data, RSAEncryptionPadding.Pkcs1));
    }

    /// <summary>Decrypts all whole blocks. A character may begin in one block and end in the next.</summary>
    public static string decryptData(string resData, string privateKey)
    {
        using var rsa = PrivateKey(privateKey);
        // A 2048-bit key has blocks of 256 bytes, so 600 bytes give two blocks and the last 88 are
        // left out.
        var blockSize = rsa.KeySize / 8;
        var blocks = Convert.FromBase64String(resData).Chunk(blockSize).Where(block => block.Length == blockSize);
        return Encoding.UTF8.GetString([.. blocks.SelectMany(block => rsa.Decrypt(block, RSAEncryptionPadding.Pkcs1))]);
    }

    /// <summary>
    /// Gives 64 hexadecimal digits in upper case, which matters when comparing as text.
    /// </summary>
    public static string sha256(string data) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(data)));

    /// <summary>The private key of an unencrypted PKCS#8 text, or none if the text holds no such key.</summary>
    public static RSA? DecodePemPrivateKey(string pemstr)
    {
        // Not in a using statement, because on success the caller owns the key and must dispose of
        // it.
        var rsa = RSA.Create();
        try
        {
            rsa.ImportPkcs8PrivateKey(Convert.FromBase64String(pemstr), out _);
            return rsa;
        }
        catch (Exception e) when (e is FormatException or CryptographicException)
        {
            rsa.Dispose();
            return null;
        }
    }

    public static RSAParameters ConvertFromPublicKey(string pemFileConent)
    {
        using var rsa = RSA.Create();
        return Read(rsa, rsa.ImportSubjectPublicKeyInfo, pemFileConent, withPrivate: false);
    }

    /// <summary>
    /// Expects the PKCS#1 form, unlike Sign and the decrypting methods, so the same key text does
    /// not serve both.
    /// </summary>
    public static RSAParameters ConvertFromPrivateKey(string pemFileConent)
    {
        using var rsa = RSA.Create();
        return Read(rsa, rsa.ImportRSAPrivateKey, pemFileConent, withPrivate: true);
    }

    static RSA PrivateKey(string text) =>
        DecodePemPrivateKey(text) ?? throw new CryptographicException("The private key is not a readable PKCS#8 key.");

    /// <summary>
    /// The import must be bound to the same RSA object, since the parameters are exported from it
    /// afterwards.
    /// </summary>
    static RSAParameters Read(RSA rsa, Import import, string text, bool withPrivate)
    {
        // Stays outside the try: bad Base64 surfaces as FormatException, bad DER as
        // ArgumentException.
        var der = Convert.FromBase64String(text);
        try
        {
            import(der, out _);
        }
        catch (CryptographicException e)
        {
            throw new ArgumentException("pem file content is incorrect.", e);
        }

        return rsa.ExportParameters(withPrivate);
    }
}
