/*
 * Wraps OpenSSL for random numbers, hashes, hexadecimal text, RSA and AES-256 in CCM mode. Check
 * turns a failed library call into a CryptographyError, and Owned releases library objects even
 * when an exception leaves the function. Both directions of RSA share RunRsa, and both directions
 * of AesCcm share RunCcm. A sealed message is the encrypted text followed directly by its tag.
 */
#include "services/crypto/ciphers.h"

#include <openssl/bn.h>
#include <openssl/core_names.h>
#include <openssl/evp.h>
#include <openssl/param_build.h>
#include <openssl/rand.h>
#include <openssl/rsa.h>

namespace game {

namespace {

template <class T>
using Owned = std::unique_ptr<T, void (*)(T*)>;

void Check(bool succeeded, const char* what) {
  if (!succeeded) throw CryptographyError(FormatText("cannot {0}", what));
}

Bytes Digest(const EVP_MD* kind, ByteView data) {
  // The size depends on the algorithm: 32 bytes for SHA-256 and 16 for MD5.
  Bytes digest(EVP_MD_get_size(kind));
  Check(EVP_Digest(data.data(), data.size(), digest.data(), nullptr, kind, nullptr), "calculate the hash");
  return digest;
}

Owned<BIGNUM> PositiveNumber(ByteView bytes) {
  Owned<BIGNUM> number(BN_bin2bn(bytes.data(), static_cast<int>(bytes.size()), nullptr), &BN_free);
  // An empty input also becomes zero and is refused here.
  if (!number || BN_is_zero(number.get())) throw ArgumentError("modulus and exponent of a key must be positive");
  return number;
}

// The caller owns the returned key. If the library cannot build one, the pointer stays null, and
// the constructor of RsaKey turns that into an exception.
EVP_PKEY* PublicKey(ByteView modulus, ByteView exponent) {
  const auto n = PositiveNumber(modulus), e = PositiveNumber(exponent);
  Owned<OSSL_PARAM_BLD> builder(OSSL_PARAM_BLD_new(), &OSSL_PARAM_BLD_free);
  OSSL_PARAM_BLD_push_BN(builder.get(), OSSL_PKEY_PARAM_RSA_N, n.get());
  OSSL_PARAM_BLD_push_BN(builder.get(), OSSL_PKEY_PARAM_RSA_E, e.get());
  // The builder only refers to n and e until this call copies them, so both must still exist here.
  Owned<OSSL_PARAM> numbers(OSSL_PARAM_BLD_to_param(builder.get()), &OSSL_PARAM_free);
  Owned<EVP_PKEY_CTX> context(EVP_PKEY_CTX_new_from_name(nullptr, "RSA", nullptr), &EVP_PKEY_CTX_free);
  EVP_PKEY* key = nullptr;
  EVP_PKEY_fromdata_init(context.get());
  EVP_PKEY_fromdata(context.get(), &key, EVP_PKEY_PUBLIC_KEY, numbers.get());
  return key;
}

Bytes NumberOf(void* key, const char* name) {
  // Starting with null makes the library allocate the number, which this function must then free.
  BIGNUM* found = nullptr;
  Check(EVP_PKEY_get_bn_param(static_cast<EVP_PKEY*>(key), name, &found), "read the key");
  Owned<BIGNUM> number(found, &BN_free);
  // Leading zeros are not part of the result: the exponent 65537 gives the three bytes 01 00 01.
  Bytes bytes(BN_num_bytes(found));
  BN_bn2bin(found, bytes.data());
  return bytes;
}

Bytes RunRsa(void* key, ByteView data, RsaPadding padding, bool encrypts) {
  Owned<EVP_PKEY_CTX> owned(EVP_PKEY_CTX_new(static_cast<EVP_PKEY*>(key), nullptr), &EVP_PKEY_CTX_free);
  EVP_PKEY_CTX* context = owned.get();
  // The size goes in as the room in the buffer and comes back as the length of the result. With a
  // key of 2048 bits the buffer has 256 bytes, and decrypting a message of 16 bytes cuts it to 16
  // at the end.
  std::size_t size = EVP_PKEY_get_size(static_cast<EVP_PKEY*>(key));
  Bytes result(size);
  const int mode = padding == RsaPadding::Oaep ? RSA_PKCS1_OAEP_PADDING : RSA_PKCS1_PADDING;
  // The padding belongs to the started operation, so it can only be set after the init call.
  Check(
      (encrypts ? EVP_PKEY_encrypt_init : EVP_PKEY_decrypt_init)(context) > 0 &&
          EVP_PKEY_CTX_set_rsa_padding(context, mode) > 0 &&
          (encrypts ? EVP_PKEY_encrypt : EVP_PKEY_decrypt)(context, result.data(), &size, data.data(), data.size()) > 0,
      encrypts ? "encrypt with this key" : "decrypt with this key");
  result.resize(size);
  return result;
}

/// Encrypts if `tag` is empty, else decrypts. The result has room for a tag at its end.
Bytes RunCcm(ByteView key, ByteView nonce, ByteView input, ByteView tag) {
  if (key.size() != AesCcm::KeySize || nonce.size() != AesCcm::NonceSize)
    throw ArgumentError(FormatText("invalid size of key or nonce: {0} and {1} bytes", key.size(), nonce.size()));
  const bool encrypts = tag.empty();
  Owned<EVP_CIPHER_CTX> owned(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
  EVP_CIPHER_CTX* cipher = owned.get();
  Bytes output(input.size() + AesCcm::TagSize);
  // An empty input also needs a valid pointer, because null has another meaning for the library.
  const std::uint8_t* source = input.empty() ? output.data() : input.data();
  int written = 0;
  // CCM needs the lengths of nonce and tag before the key and the nonce themselves. When
  // encrypting, the tag pointer is null and just the length is set; when decrypting, the expected
  // tag must be there before the data. The whole message goes through one update call, which also
  // verifies the tag, so no final call follows.
  Check(EVP_CipherInit_ex(cipher, EVP_aes_256_ccm(), nullptr, nullptr, nullptr, encrypts) > 0 &&
            EVP_CIPHER_CTX_ctrl(cipher, EVP_CTRL_AEAD_SET_IVLEN, AesCcm::NonceSize, nullptr) > 0 &&
            EVP_CIPHER_CTX_ctrl(cipher, EVP_CTRL_AEAD_SET_TAG, AesCcm::TagSize, const_cast<std::uint8_t*>(tag.data())) >
                0 &&
            EVP_CipherInit_ex(cipher, nullptr, nullptr, key.data(), nonce.data(), encrypts) > 0 &&
            EVP_CipherUpdate(cipher, output.data(), &written, source, static_cast<int>(input.size())) > 0,
        encrypts ? "encrypt the message" : "verify the message");
  // The tag exists only after the data was encrypted. It is written right behind it, at offset 10
  // for an input of ten bytes.
  if (encrypts) {
    Check(EVP_CIPHER_CTX_ctrl(cipher, EVP_CTRL_AEAD_GET_TAG, AesCcm::TagSize, &output[input.size()]) > 0,
          "create the tag of the message");
  }
  return output;
}

}  // namespace

Bytes Crypto::RandomBytes(std::size_t count) {
  Bytes bytes(count);
  Check(RAND_bytes(bytes.data(), static_cast<int>(count)) == 1, "generate random numbers");
  return bytes;
}

Bytes Crypto::Sha256(ByteView data) { return Digest(EVP_sha256(), data); }
Bytes Crypto::Md5(ByteView data) { return Digest(EVP_md5(), data); }

std::string Crypto::ToHex(ByteView data) {
  std::string text;
  for (std::uint8_t byte : data) text += FormatNumber(byte, "X2");
  return text;
}

Bytes Crypto::FromHex(std::string_view text) {
  // An odd number of digits gets a zero in front, so "abc" is read as 0A BC.
  const std::string digits = (text.size() % 2 ? "0" : "") + ToUpper(text);
  Bytes bytes((digits.size() + 1) / 2);
  for (std::size_t i = 0; i < digits.size(); ++i) {
    const std::size_t value = std::string_view("0123456789ABCDEF").find(digits[i]);
    if (value == std::string_view::npos) throw FormatError("not a hexadecimal number: " + std::string(text));
    // The second digit of a pair pushes the first into the upper half: for "AF", 10 becomes 10 *
    // 16 + 15 = 175.
    bytes[i / 2] = static_cast<std::uint8_t>(bytes[i / 2] << 4 | value);
  }
  return bytes;
}

// Takes ownership of the pointer. Null means that the key could not be made, whether by PublicKey
// or by EVP_RSA_gen, and is reported here for both.
RsaKey::RsaKey(void* made) : key(made, [](void* old) { EVP_PKEY_free(static_cast<EVP_PKEY*>(old)); }) {
  Check(made, "create the key");
}

RsaKey::RsaKey(ByteView modulus, ByteView exponent) : RsaKey(PublicKey(modulus, exponent)) {}
RsaKey RsaKey::Generate(unsigned bits) { return RsaKey(EVP_RSA_gen(bits)); }
Bytes RsaKey::Modulus() const { return NumberOf(key.get(), OSSL_PKEY_PARAM_RSA_N); }
Bytes RsaKey::Exponent() const { return NumberOf(key.get(), OSSL_PKEY_PARAM_RSA_E); }
Bytes RsaKey::Encrypt(ByteView data, RsaPadding padding) const { return RunRsa(key.get(), data, padding, true); }
Bytes RsaKey::Decrypt(ByteView data, RsaPadding padding) const { return RunRsa(key.get(), data, padding, false); }

Bytes AesCcm::Encrypt(ByteView key, ByteView nonce, ByteView plain) { return RunCcm(key, nonce, plain, {}); }

Bytes AesCcm::Decrypt(ByteView key, ByteView nonce, ByteView sealed) {
  // Must come before the subtraction, which would wrap around for a message shorter than a tag.
  // The error is the same as for a wrong tag.
  Check(sealed.size() >= TagSize, "verify the message");
  const std::size_t size = sealed.size() - TagSize;
  Bytes plain = RunCcm(key, nonce, sealed.first(size), sealed.last(TagSize));
  // RunCcm leaves room for a tag at the end of its result, which is cut off here.
  plain.resize(size);
  return plain;
}

}  // namespace game
