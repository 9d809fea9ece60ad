#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/animation/animator.h"
#include "platform/ui/input_field.h"
#include "ui/numbers/delta_counter_view.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

/// On the user: how much of the primary currency the player gets for 1 of the secondary currency.
struct CurrencyRateComponent : PlainComponent, SharedMarker, IReplaceHook {
  float Rate = 1;
  FIELDS(PlainComponent, Rate)
  void OnReplace(IEntity& user) override;  // sends CurrencyRateChangedEvent
};
struct CurrencyRateChangedEvent : EcsEvent {};

float& ExchangeRate();

/// Asks the player to confirm an exchange of currencies.
class ConfirmSpendPanel : public Behaviour {
 public:
  Ref<Text> PriceLabel, CountLabel;
  FIELDS(Behaviour, PriceLabel, CountLabel)

  static Ref<ConfirmSpendPanel> Build(GameObject& parent);
  void Open(IEntity& entity, std::int64_t count, std::int64_t price);
  void Close();
  void Confirm();  // works once each time the panel opens

 private:
  std::shared_ptr<IEntity> target;
  std::int64_t spent = 0;
};

/// Shows the user's secondary balance, and animates changes. The object also needs an EntityBehaviour.
struct BalanceCounter : Behaviour, IComponent {
  Ref<DeltaCounterView> Counter;
  FIELDS(Behaviour, Counter)
};

/// Exchanges currencies. A change of the spent amount updates the received amount, and the other way round.
class CurrencyExchangePanel : public Behaviour, public IComponent {
 public:
  Ref<InputField> ReceiveInput, SpendInput;
  std::int64_t DefaultSpend = 100;
  Ref<platform::Animator> Animator;
  Ref<ConfirmSpendPanel> ConfirmPanel;
  Ref<Text> Obstacle;  // says why the exchange is not possible
  FIELDS(Behaviour, ReceiveInput, SpendInput, DefaultSpend, Animator, ConfirmPanel, Obstacle)

  static Ref<CurrencyExchangePanel> Build(GameObject& parent, const Ref<ConfirmSpendPanel>& confirmation);
  void OnReceiveChanged(const std::string& text);
  void OnSpendChanged(const std::string& text);
  void SetReceive(std::int64_t amount);
  void SetSpend(std::int64_t amount);
  void FillDefault();
  void Recompute();   // does nothing if SpendInput is empty
  void FollowRate();  // recomputes, and closes the confirmation, because it shows an amount at the previous rate
  void Revalidate() const;
  void Validate(std::int64_t receive, std::int64_t spend) const;
  void Clear();
  void Confirm() const;

  void OnEnable() override;
  void Update() override;
  void OnDisable() override;  // closes the confirmation and clears the amounts

 private:
  static bool IsExchanging();  // true until the server has answered
  void CloseConfirmation() const;
  void Follow(InputField& other, std::int64_t amount);
  bool busy = false;  // true while one input updates the other input
  bool wasExchanging = false;
};

/// The current exchange rate of the store.
struct StorePriceDivisor {
  static inline PerRun<float> Value = 1;
};

}  // namespace game
