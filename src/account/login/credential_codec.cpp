#include "account/login/credential_codec.h"

#include "platform/core/base64.h"
#include "platform/machine/system_info.h"

namespace game {

static PerRun<std::optional<std::string>> deviceIdOverride;

Bytes CredentialCodec::HashBytes(std::string_view text) { return Crypto::Sha256(BytesOf(text)); }
std::string CredentialCodec::HashTextToBase64(std::string_view text) { return HashToBase64(BytesOf(text)); }
std::string CredentialCodec::HashToBase64(ByteView bytes) { return Base64::Encode(Crypto::Sha256(bytes)); }

Bytes CredentialCodec::Concat(ByteView a, ByteView b) {
  Bytes both(a.begin(), a.end());
  both.insert(both.end(), b.begin(), b.end());
  return both;
}

Bytes CredentialCodec::Xor(ByteView a, ByteView b) {
  if (a.size() != b.size())
    throw ArgumentError(FormatText("cannot combine {0} bytes with {1} bytes", b.size(), a.size()));
  Bytes result(a.size());
  for (std::size_t i = 0; i < a.size(); ++i) result[i] = a[i] ^ b[i];
  return result;
}

std::string CredentialCodec::ChallengeAnswer(std::string_view challenge, std::string_view password) {
  return ChallengeAnswer(challenge, HashBytes(password));
}

std::string CredentialCodec::ChallengeAnswer(std::string_view challenge, ByteView hash) {
  return HashToBase64(Concat(Xor(hash, Base64::Decode(challenge)), hash));
}

Bytes CredentialCodec::EncryptWithKey(std::string_view keyText, ByteView data) {
  const std::size_t colon = keyText.find(':');
  if (colon == keyText.npos) throw FormatError("the server's key has no exponent");
  const RsaKey key(Base64::Decode(keyText.substr(0, colon)), Base64::Decode(keyText.substr(colon + 1)));
  return key.Encrypt(data, RsaPadding::Pkcs1);
}

std::string CredentialCodec::EncodeWithKey(std::string_view keyText, ByteView data) {
  return Base64::Encode(EncryptWithKey(keyText, data));
}

std::string ScrambleForStorage(ByteView key, ByteView data) {
  if (key.empty()) throw DivideByZeroError("the storage key is empty");
  Bytes scrambled(data.size());
  for (std::size_t i = 0; i < data.size(); ++i) scrambled[i] = key[i % key.size()] ^ data[i];
  return Base64::Encode(scrambled);
}

std::string DeviceId::Get() { return deviceIdOverride->value_or(*SystemInfo::DeviceUniqueIdentifier); }
void DeviceId::Set(std::string_view text) { *deviceIdOverride = text; }

}  // namespace game
