/*
 * Detects the type of a card from a table of prefixes and lengths, and turns card data into
 * encrypted text. CardData writes itself as JSON, and Encrypt seals that text with an AES key made
 * for this one call, then wraps the AES key with the RSA key that InitKey has parsed. Decrypt
 * takes the same text apart with the private RSA key.
 */
#include "menus/store/payment/card_data.h"

#include <algorithm>

#include "menus/store/offers/offer_components.h"
#include "platform/core/base64.h"
#include "platform/core/json.h"

namespace game {

namespace {

struct Scheme {
  CardType Type;
  std::vector<std::string> Prefixes;
  std::vector<std::size_t> Lengths;
};

// Both ends of a range are included, so {300, 305} gives the six prefixes "300" to "305", and
// equal ends give one prefix.
std::vector<std::string> Numbers(std::initializer_list<std::pair<int, int>> ranges) {
  std::vector<std::string> numbers;
  for (auto [number, last] : ranges) {
    for (; number <= last; ++number) numbers.push_back(FormatNumber(number));
  }
  return numbers;
}

// The order matters where prefixes overlap, because Detect returns the first match. A number of 16
// digits that starts with 4571 is Danish, since that entry stands before Common with its prefix 4;
// with 13 digits, only Common fits. Maestro covers 56 to 69, so Union and Discovery must stay
// above it.
const std::vector<Scheme>& Schemes() {
  static const std::vector<Scheme> schemes{
      {CardType::Travel, {"34", "37"}, {15}},
      {CardType::Union, {"62"}, {16, 17, 18, 19}},
      {CardType::ClubPremium, Numbers({{300, 305}}), {14}},
      {CardType::ClubInternational, Numbers({{300, 305}, {309, 309}, {36, 36}}), {14}},
      {CardType::ClubAmerica, {"38", "39"}, {16}},
      {CardType::Discovery, Numbers({{6011, 6011}, {644, 649}, {65, 65}}), {16, 19}},
      {CardType::Inter, {"636"}, {16, 17, 18, 19}},
      {CardType::Instant, {"637", "638", "639"}, {16}},
      {CardType::Jcb, Numbers({{3528, 3589}}), {16}},
      {CardType::Maestro, Numbers({{56, 69}, {5018, 5018}}), {12, 13, 14, 15, 16, 17, 18, 19}},
      {CardType::Danish, {"5019", "4571", "639"}, {16}},
      {CardType::National, Numbers({{2200, 2204}}), {16}},
      {CardType::Mastercard, Numbers({{2221, 2720}, {51, 55}}), {16}},
      {CardType::Common, {"4"}, {13, 16, 19}},
      {CardType::Airline, {"1"}, {15}},
      {CardType::Regional, {"5061"}, {16}},
  };
  return schemes;
}

}  // namespace

CardType CardTypeTable::Detect(std::string_view number) {
  const std::string digits = ReplaceAll(number, CardNumberSeparator, "");
  for (const Scheme& scheme : Schemes()) {
    // The whole length must fit, so an empty number matches no scheme and ends as Unknown.
    if (std::ranges::count(scheme.Lengths, digits.size()) == 0) continue;
    for (const std::string& prefix : scheme.Prefixes) {
      if (digits.starts_with(prefix)) return scheme.Type;
    }
  }
  return CardType::Unknown;
}

std::string CardData::ToJson() {
  CreatedAt = FormatDate(WallClock::Now(), "yyyy-MM-dd'T'HH:mm:ss.fff'Z'");
  return platform::ToJson(*this);
}

RsaKey CardDataEncryptor::InitKey(std::string_view publicKey) {
  const std::size_t bar = publicKey.find('|');
  if (bar == publicKey.npos) throw FormatError("the key for card payments has no modulus");
  // The modulus ends at a second bar or, without one, at the end of the text.
  const std::string_view rest = publicKey.substr(bar + 1);
  // The text has the exponent first, but RsaKey takes the modulus first.
  return RsaKey(Crypto::FromHex(rest.substr(0, rest.find('|'))), Crypto::FromHex(publicKey.substr(0, bar)));
}

std::string CardDataEncryptor::PublicKeyText(const RsaKey& key) {
  return Crypto::ToHex(key.Exponent()) + "|" + Crypto::ToHex(key.Modulus());
}

std::string CardDataEncryptor::Encrypt(std::string_view plain) const {
  const Bytes secret = Crypto::RandomBytes(AesCcm::KeySize);
  // Holds only the nonce at first, so it can be passed as the nonce below. The sealed bytes are
  // appended afterwards, and Decrypt splits them off again at NonceSize.
  Bytes payload = Crypto::RandomBytes(AesCcm::NonceSize);
  const Bytes sealed = AesCcm::Encrypt(secret, payload, BytesOf(plain));
  payload.insert(payload.end(), sealed.begin(), sealed.end());
  // Base64 text contains no dollar sign, so the first separator after the prefix marks the end of
  // the wrapped key.
  return FormatText("{0}{1}{2}{3}", EncryptedCardPrefix, Base64::Encode(key.Encrypt(secret, CardCipherName)),
                    EncryptedCardSeparator, Base64::Encode(payload));
}

std::string CardDataEncryptor::Decrypt(const RsaKey& key, std::string_view encrypted) {
  // For a text shorter than the prefix, find returns npos, and the check below rejects it before
  // anything is cut out.
  const std::size_t start = EncryptedCardPrefix.size(), end = encrypted.find(EncryptedCardSeparator, start);
  if (!encrypted.starts_with(EncryptedCardPrefix) || end == encrypted.npos)
    throw FormatError("the text is not an encrypted card");
  const Bytes secret = key.Decrypt(Base64::Decode(encrypted.substr(start, end - start)), CardCipherName);
  const Bytes payload = Base64::Decode(encrypted.substr(end + EncryptedCardSeparator.size()));
  if (payload.size() < AesCcm::NonceSize)
    throw FormatError(FormatText("the encrypted card has only {0} bytes", payload.size()));
  const Bytes plain =
      AesCcm::Decrypt(secret, ByteView(payload).first(AesCcm::NonceSize), ByteView(payload).subspan(AesCcm::NonceSize));
  return {plain.begin(), plain.end()};
}

}  // namespace game
