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

/// Finds the type of a card by the first digits and the length of its number. Does not verify the check digit.
struct CardTypeTable {
  static CardType Detect(std::string_view number);  // accepts separators between the digits
  static bool IsKnown(std::string_view number) { return Detect(number) != CardType::Unknown; }
};

/// Card data that the player has typed. Never stored, and only sent encrypted.
struct CardData {
  static constexpr std::string_view ExpiryYearPrefix = "20";
  std::string Number, HolderName, ExpiryMonth, ExpiryYear, SecurityCode, CreatedAt;
  RECORD(Number, HolderName, ExpiryMonth, ExpiryYear, SecurityCode, CreatedAt)

  std::string ToJson();  // also sets CreatedAt
};

/// Encrypts a card with a new AES key, and the AES key with the RSA key of the payment server.
class CardDataEncryptor {
 public:
  static constexpr std::string_view EncryptedCardPrefix = "card1$", EncryptedCardSeparator = "$";
  static constexpr RsaPadding CardCipherName = RsaPadding::Oaep;

  /// Expects a key "exponent|modulus" in hexadecimal digits. Throws FormatError or ArgumentError for an invalid key.
  static CardDataEncryptor Create(std::string_view publicKey) { return CardDataEncryptor(InitKey(publicKey)); }
  std::string Encrypt(std::string_view plain) const;

  /// Used by the server. Throws FormatError or CryptographyError for invalid data.
  static std::string Decrypt(const RsaKey& key, std::string_view encrypted);
  static std::string PublicKeyText(const RsaKey& key);

 private:
  explicit CardDataEncryptor(RsaKey key) : key(std::move(key)) {}
  static RsaKey InitKey(std::string_view publicKey);
  RsaKey key;
};

}  // namespace game
