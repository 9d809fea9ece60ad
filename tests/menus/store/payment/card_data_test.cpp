/*
 * Checks how a card's type is found from its number, and that card data is encrypted afresh each
 * time under a public key given as text.
 */
#include "menus/store/payment/card_data.h"

#include "menus/store/payment/payment_test.h"
#include "platform/core/base64.h"

using namespace game;

using test::PaymentKey;

TEST(CardTypes, CardTypeDependsOnPrefixAndLength) {
  const std::tuple<const char*, std::size_t, CardType> cases[] = {
      {"", 0, CardType::Unknown},      {"3528", 16, CardType::Jcb},        {"3528", 17, CardType::Unknown},
      {"3589", 16, CardType::Jcb},     {"3590", 16, CardType::Unknown},    {"2720", 16, CardType::Mastercard},
      {"2721", 16, CardType::Unknown}, {"55", 16, CardType::Mastercard},   {"56", 12, CardType::Maestro},
      {"56", 20, CardType::Unknown},   {"300", 14, CardType::ClubPremium}, {"639", 16, CardType::Instant},
      {"639", 13, CardType::Maestro}};
  for (const auto& [prefix, length, type] : cases) {
    // Fills the prefix up with zeros to the wanted length. The cases sit on the edges of the
    // ranges: 3589 is still Jcb and 3590 is not, and 639 is Instant with 16 digits but Maestro
    // with 13. Spaces around the number are ignored.
    std::string number = prefix;
    number.resize(length, '0');
    EXPECT_EQ(CardTypeTable::Detect(number), type) << number;
    EXPECT_EQ(CardTypeTable::Detect(" " + number + " "), type);
  }
}

TEST(CardEncryption, EachCardIsEncryptedWithANewKey) {
  const std::string key = CardDataEncryptor::PublicKeyText(PaymentKey());
  // Small letters and a further part after the key are accepted.
  const auto encryptor = CardDataEncryptor::Create(ToLower(key) + "|ignored");
  const std::string first = encryptor.Encrypt("hello"), second = encryptor.Encrypt("hello");
  EXPECT_EQ(CardDataEncryptor::Decrypt(PaymentKey(), first), "hello");
  // The part after the last "$" decodes to 25 bytes, 5 of them for "hello".
  EXPECT_EQ(Base64::Decode(first.substr(first.rfind('$') + 1)).size(), 12u + 5 + 8);
  EXPECT_NE(first.substr(first.rfind('$')), second.substr(second.rfind('$')));
  for (const char* bad : {"10001", "10001|xyz", "0|ff", "10001|"})
    EXPECT_THROW(CardDataEncryptor::Create(bad), Error) << bad;
}
