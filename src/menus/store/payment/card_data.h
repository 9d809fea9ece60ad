#pragma once

#include "services/crypto/ciphers.h"

namespace game {

enum class CardType : std::int32_t {
  Travel = 0,
  Union = 1,
  ClubPremium = 2,
  ClubInternational = 3,
  ClubAmerica = 4,
  Discovery = 5,
  Inter = 6,
  Instant = 7,
  Jcb = 8,
  Maestro = 9,
  Danish = 10,
  National = 11,
  Mastercard = 12,
  Common = 13,
  Airline = 14,
  Regional = 16,
  Unknown = 17
};

/// Tells the scheme of a card by the beginning and the length of its number. No check digit is computed.
struct CardTypeTable {
  static CardType Detect(std::string_view number);  // as typed, with its separators
  static bool IsKnown(std::string_view number) { return Detect(number) != CardType::Unknown; }
};

/// What the player has typed of a card. It is never stored, and leaves the machine encrypted only.
struct CardData {
  static constexpr std::string_view ExpiryYearPrefix = "20";
  std::string Number, HolderName, ExpiryMonth, ExpiryYear, SecurityCode, CreatedAt;
  RECORD(Number, HolderName, ExpiryMonth, ExpiryYear, SecurityCode, CreatedAt)

  std::string ToJson();  // notes the time
};

/// Encrypts a card under a new AES key, and that key under the RSA key of the payment server.
class CardDataEncryptor {
 public:
  static constexpr std::string_view EncryptedCardPrefix = "card1$", EncryptedCardSeparator = "$";
  static constexpr RsaPadding CardCipherName = RsaPadding::Oaep;

  /// The key is "exponent|modulus" in hexadecimal digits. FormatError, ArgumentError.
  static CardDataEncryptor Create(std::string_view publicKey) { return CardDataEncryptor(InitKey(publicKey)); }
  std::string Encrypt(std::string_view plain) const;

  /// The server's side. FormatError, CryptographyError.
  static std::string Decrypt(const RsaKey& key, std::string_view encrypted);
  static std::string PublicKeyText(const RsaKey& key);

 private:
  explicit CardDataEncryptor(RsaKey key) : key(std::move(key)) {}
  static RsaKey InitKey(std::string_view publicKey);
  RsaKey key;
};

}  // namespace game
