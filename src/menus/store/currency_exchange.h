#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "platform/animation/animator.h"
#include "platform/ui/input_field.h"
#include "ui/numbers/delta_counter_view.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

/// On the user: how much of the primary currency one of the secondary buys.
struct CurrencyRateComponent : PlainComponent, SharedMarker {
  float Rate = 1;
  FIELDS(PlainComponent, Rate)
};
float& ExchangeRate();

/// Asks once more before something is spent.
class ConfirmSpendPanel : public Behaviour {
 public:
  Ref<Text> PriceLabel, CountLabel;
  FIELDS(Behaviour, PriceLabel, CountLabel)

  static Ref<ConfirmSpendPanel> Build(GameObject& parent);
  void Open(IEntity& entity, std::int64_t count, std::int64_t price);
  void Close();
  void Confirm();  // once for each opening

 private:
  std::shared_ptr<IEntity> target;
  std::int64_t spent = 0;
};

/// Counts to the user's secondary balance whenever it changes. It stands beside an `EntityBehaviour`.
struct BalanceCounter : Behaviour, IComponent {
  Ref<DeltaCounterView> Counter;
  FIELDS(Behaviour, Counter)
};

/// Two inputs, of what is received and what is spent, each of which follows the other.
class CurrencyExchangePanel : public Behaviour, public IComponent {
 public:
  Ref<InputField> ReceiveInput, SpendInput;
  std::int64_t DefaultSpend = 100;
  Ref<platform::Animator> Animator;
  Ref<ConfirmSpendPanel> ConfirmPanel;
  Ref<Text> Obstacle;  // why it is not possible
  FIELDS(Behaviour, ReceiveInput, SpendInput, DefaultSpend, Animator, ConfirmPanel, Obstacle)

  static Ref<CurrencyExchangePanel> Build(GameObject& parent, const Ref<ConfirmSpendPanel>& confirmation);
  void OnReceiveChanged(const std::string& text);
  void OnSpendChanged(const std::string& text);
  void SetReceive(std::int64_t amount);
  void SetSpend(std::int64_t amount);
  void FillDefault();
  void Recompute();  // an empty form stays empty
  void Revalidate() const;
  void Validate(std::int64_t receive, std::int64_t spend) const;
  void Clear();
  void Confirm() const;

  void OnEnable() override;
  void Update() override;
  void OnDisable() override;  // neither the question nor the amounts stay behind

 private:
  static bool IsExchanging();  // the server has not answered yet
  void Follow(InputField& other, std::int64_t amount);
  bool busy = false;  // one input is written from the other
  bool wasExchanging = false;
};

/// What the store divides entered amounts by.
struct StorePriceDivisor {
  static inline PerRun<float> Value = 1;
};

}  // namespace game
