/*
 * Checks hashes, hexadecimal text, RSA and authenticated AES encryption against known values,
 * round trips and deliberate damage.
 */
#include "services/crypto/ciphers.h"

#include <gtest/gtest.h>

using namespace game;

TEST(Ciphers, HashesMatchTheStandards) {
  EXPECT_EQ(Crypto::ToHex(Crypto::Sha256({})), "E3B0C44298FC1C149AFBF4C8996FB92427AE41E4649B934CA495991B7852B855");
  EXPECT_EQ(Crypto::ToHex(Crypto::Md5(BytesOf("abc"))), "900150983CD24FB0D6963F7D28E17F72");
  // An odd number of digits is read as if a 0 stood in front: 01 00 0f.
  EXPECT_EQ(Crypto::FromHex("1000f"), (Bytes{1, 0, 15}));
  EXPECT_THROW(Crypto::FromHex("1g"), FormatError);
}

TEST(Ciphers, OnlyThePrivateKeyDecryptsAMessage) {
  // half has only the modulus and the exponent, enough to encrypt but not to decrypt.
  const RsaKey whole = RsaKey::Generate(1024), half(whole.Modulus(), whole.Exponent());
  const Bytes secret = Crypto::RandomBytes(32);
  for (RsaPadding padding : {RsaPadding::Pkcs1, RsaPadding::Oaep}) {
    const Bytes cipher = half.Encrypt(secret, padding);
    EXPECT_EQ(whole.Decrypt(cipher, padding), secret);
    // Both paddings include random bytes, so equal messages give different ciphers.
    EXPECT_NE(half.Encrypt(secret, padding), cipher);
    EXPECT_THROW(half.Decrypt(cipher, padding), CryptographyError);
  }
  EXPECT_THROW(RsaKey(Bytes{0}, whole.Exponent()), ArgumentError);
}

TEST(Ciphers, AnAlteredMessageIsRefused) {
  const Bytes key = Crypto::RandomBytes(AesCcm::KeySize), nonce = Crypto::RandomBytes(AesCcm::NonceSize);
  for (const Bytes& plain : {Bytes(), Bytes(40, 7)}) {
    Bytes sealed = AesCcm::Encrypt(key, nonce, plain);
    EXPECT_EQ(sealed.size(), plain.size() + 8);
    EXPECT_EQ(AesCcm::Decrypt(key, nonce, sealed), plain);
    // With the empty message the 8 added bytes are all there is, so this alters the authentication
    // tag itself.
    sealed[0] ^= 1;
    EXPECT_THROW(AesCcm::Decrypt(key, nonce, sealed), CryptographyError);
  }
}
