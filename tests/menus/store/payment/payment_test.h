#pragma once

#include "menus/store/payment/card_forms.h"
#include "menus/store/payment/payment_screens.h"
#include "menus/store/store_panel.h"
#include "menus/store/store_test.h"

namespace test {

inline const game::RsaKey& PaymentKey() {
  static const game::RsaKey key = game::RsaKey::Generate(1024);
  return key;
}

/// Adds card payments, with the key of the payment server.
class PaymentTest : public StoreTest {
 protected:
  IEntity& CardMethod(std::string key = game::CardDataEncryptor::PublicKeyText(PaymentKey())) {
    using Settings = game::CardPaymentSettings;
    dynamic_cast<game::HandMadeConfig&>(*game::Injected<game::IConfigProvider>())
        .Documents[std::string(Settings::ConfigPath)] =
        game::HandMadeNode::Of({{std::string(Settings::ConfigKey), key}});
    return Method("card", "card");
  }
  void Open(IEntity& offer) {
    Panel->OpenPurchase(offer);
    World.Run(0.3f);
    TakeSent();
  }
  void FillCard(std::string form) {
    for (auto [input, text] : {std::pair("Number", "2720x000000000000"),
                               {"Expiry/Month", "07"},
                               {"Expiry/Year", "31"},
                               {"Expiry/Code", "123"},
                               {"Holder", "jö \"d\"oe"}}) {
      Enter(form + "/" + input, text);
    }
  }
  game::CardData SentCard() {
    game::CardData card;
    platform::FromJson(game::CardDataEncryptor::Decrypt(PaymentKey(), Last<game::CardPaymentEvent>().EncryptedCard),
                       card);
    return card;
  }

  platform::Ref<game::PlainStorePanel> Panel = Add([](platform::GameObject& screen) {
    game::Ui::OwnEntity(screen);
    return screen.AddComponent<game::PlainStorePanel>();
  });
};

/// Adds the store's payment screens.
class PaymentScreensTest : public PaymentTest {
 protected:
  void Choose(IEntity& offer) {
    game::OpenPaymentEvent open;
    World.Engine().ScheduleEvent(open, offer);
    World.Frame();
    TakeSent();
  }
  platform::Ref<game::PaymentScreens> Screens = Add(&game::PaymentScreens::Build);
};

}  // namespace test
