/*
 * Checks the slot panel of the player's own vehicle: places and keys, use, availability,
 * cooldowns, effects, charges and rates. A slot is an entity in the group of the vehicle, and its
 * indicator is created from its components and attached to it. Added and removed components act at
 * once, while changes inside a component need an event such as SlotChangedEvent. Times start at a
 * moment in game time, so the tests set the start and let time run. The fixture counts requests to
 * use a slot.
 */
#include "battle/hud/slots/slot_panel.h"

#include "battle/hud/hud_test.h"
#include "battle/hud/timers/countdowns.h"
#include "battle/world/objects/deploy_placement.h"
#include "model/battle/battle.h"
#include "model/vehicle/slot_state.h"

namespace game {
namespace {

class SlotsTest : public HudTest, private IEventListener {
 protected:
  SlotsTest() { Injected<IEngineService>()->AddEventListener(*this); }

  HudSlotPanel& panel = Widget<HudSlotPanel>();
  IEntity& vehicle = OwnVehicle();
  int uses = 0;

  IEntity& Slot(int index, int charges = 1) {
    IEntity& slot = Entity<>();
    slot.JoinGroup<VehicleGroupComponent>(vehicle);
    slot.AddComponentOf<SlotIndexComponent>([&](auto& place) { place.Index = static_cast<std::uint8_t>(index); });
    slot.AddComponentOf<SlotIconComponent>([](auto& icon) { icon.Key = "repair"; });
    slot.AddComponentOf<SlotChargesComponent>([&](auto& state) { state.Max = state.Charges = charges; });
    slot.AddComponentOf<SlotUsableComponent>();
    return slot;
  }
  // The duration is in milliseconds but the start in seconds, so Cool(slot, 4000, 2) leaves two of
  // four seconds.
  void Cool(IEntity& slot, int milliseconds, float passed) {
    slot.AddComponentOf<SlotCooldownComponent>([&](auto& cooldown) {
      cooldown.Duration = milliseconds;
      cooldown.Start = GameTime::Now() - passed;
    });
  }
  static HudSlotIndicator& IndicatorOf(IEntity& slot) { return slot.GetComponentOf<HudSlotIndicator>(); }
  static float SpeedOf(HudSlotIndicator& indicator) {
    return indicator.GetComponent<Animator>()->GetFloat(HudSlotIndicator::SpeedParameter);
  }
  static std::string Seconds(HudSlotIndicator& indicator) {
    return indicator.CountdownText->GetComponent<Text>()->Content();
  }

 private:
  void OnEvent(EcsEvent& event, std::span<IEntity* const>) override {
    // Counts just the requests, so the tests see whether a key press got through without needing a
    // server.
    uses += &ClassOf(event) == &ClassOf<SlotUseRequest>();
  }
};

TEST_F(SlotsTest, EachSlotHasItsPlaceAndKey) {
  // The keys do not follow the indices: index 3 has key 2 and index 1 has key 3. Indices 2 and 5
  // have a place but no key.
  const std::pair<int, std::string> cases[] = {{0, "1"}, {3, "2"}, {1, "3"}, {4, "4"}, {6, "7"}, {2, ""}, {5, ""}};
  for (auto& [index, key] : cases) {
    IEntity& slot = Slot(index);
    HudSlotIndicator& indicator = IndicatorOf(slot);
    EXPECT_EQ(indicator.GetTransform()->Parent(), panel.SlotFor(index)) << index;
    EXPECT_EQ(indicator.KeyHintText->Content(), key) << index;
    EXPECT_EQ(indicator.Icon->Key, "repair");
    // The first child of a place is what it shows while empty, so it must be hidden under an
    // indicator.
    EXPECT_FALSE(panel.SlotFor(index)->GetChild(0)->GetGameObject()->ActiveSelf());
  }
  World().DeleteEntity(Slot(0));  // a second slot in the same place, removed during the battle
  Frame();
  EXPECT_TRUE(panel.SlotFor(0)->GetChild(0)->GetGameObject()->ActiveSelf());
  IEntity& battle = Entity<BattleComponent>();
  battle.RemoveComponentOf<BattleComponent>();
  EXPECT_TRUE(panel.SlotFor(0)->GetChild(0)->GetGameObject()->ActiveSelf());
  // Only the child for the empty place is left, so the end of the battle has removed the
  // indicators although their slots still exist.
  EXPECT_EQ(panel.SlotFor(0)->ChildCount(), 1);

  // There is no place with this index, and the slot must be left without an indicator instead of
  // failing.
  IEntity& unknown = Slot(9);
  EXPECT_FALSE(unknown.HasComponentOf<HudSlotIndicator>());
}

TEST_F(SlotsTest, KeysUseSlotsUnlessTheyAreBlocked) {
  IEntity& slot = Slot(3);
  // Key 1 belongs to index 0, which has no slot here; the slot with index 3 is used with key 2.
  Tap(KeyCode::Alpha1);
  EXPECT_EQ(uses, 0);
  Tap(KeyCode::Alpha2);
  EXPECT_EQ(uses, 1);
  vehicle.AddComponentOf<DestroyedComponent>();
  Tap(KeyCode::Alpha2);
  EXPECT_EQ(uses, 1) << "a destroyed vehicle cannot use a slot";
  vehicle.RemoveComponentOf<DestroyedComponent>();
  slot.AddComponentOf<SlotBlockedComponent>();
  // Time passes so that the flash is at zero before the next press, and what is seen afterwards
  // comes from that press.
  Run(0.5f);
  const auto flash = IndicatorOf(slot).GetTransform()->Find("Flash")->GetComponent<Image>();
  EXPECT_EQ(flash->Color().A, 0);
  Tap(KeyCode::Alpha2);
  EXPECT_EQ(uses, 1);
  EXPECT_GT(flash->Color().A, 0.3f) << "the flash shows that the slot cannot be used";
  slot.RemoveComponentOf<SlotBlockedComponent>();
  slot.RemoveComponentOf<SlotUsableComponent>();
  Tap(KeyCode::Alpha2);
  EXPECT_EQ(uses, 1);
}

TEST_F(SlotsTest, SlotsLookAvailableWhileUsableAndNotBlocked) {
  IEntity& slot = Slot(0);
  auto isAvailable = [&] {
    return IndicatorOf(slot).GetComponent<Animator>()->GetBool(HudSlotIndicator::AvailableFlag);
  };
  EXPECT_TRUE(isAvailable());
  slot.AddComponentOf<SlotBlockedComponent>();
  Send<SlotChangedEvent>(slot);
  EXPECT_FALSE(isAvailable());
  Cool(slot, 4000, 2);
  EXPECT_FALSE(isAvailable());
  // The second obstacle is added before the first is removed, since the slot may look available
  // only when both are gone.
  slot.AddComponentOf<UnavailableMarker>();
  slot.RemoveComponentOf<SlotBlockedComponent>();
  EXPECT_FALSE(isAvailable()) << "the UnavailableMarker is still there";
  slot.RemoveComponentOf<UnavailableMarker>();
  EXPECT_TRUE(isAvailable());
}

TEST_F(SlotsTest, SlotsShowTheirKeysWhenThePlayerGetsTheVehicle) {
  vehicle.RemoveComponentOf<DriveInputComponent>();
  IEntity& slot = Slot(3);
  EXPECT_FALSE(slot.HasComponentOf<HudSlotIndicator>()) << "those of others are not shown";
  // The slot was there before the vehicle became the player's own, so the panel has to pick up
  // existing slots as well as new ones.
  vehicle.AddComponentOf<DriveInputComponent>();
  EXPECT_EQ(IndicatorOf(slot).KeyHintText->Content(), "2");
}

TEST_F(SlotsTest, CooldownStartsAtTheServersTime) {
  IEntity& slot = Slot(0);
  HudSlotIndicator& indicator = IndicatorOf(slot);
  Cool(slot, 4000, 2);
  EXPECT_EQ(Seconds(indicator), "2.0");
  // The speed is one divided by the remaining seconds: 1 / 2 = 0.5.
  EXPECT_FLOAT_EQ(SpeedOf(indicator), 0.5f);
  Run(1);
  // The fill covers the two seconds that were left at the start, not all four, so it is at one
  // half after one more second. The colour is halfway as well.
  EXPECT_NEAR(indicator.TimerFill->FillAmount(), 0.5f, 0.02f);
  EXPECT_NEAR(indicator.TimerFill->Color().G, (indicator.TimerStartColor.G + indicator.TimerEndColor.G) / 2, 0.01f);
  EXPECT_NEAR(ParseFloat(Seconds(indicator)), 1, 0.11f);
  const auto& seconds = indicator.CountdownText->GetComponent<CanvasGroup>()->Alpha;
  EXPECT_EQ(seconds, 1);
  // At the double rate the last second takes only half a second, so the fill is empty after 0.55.
  indicator.SetRateFactor(2);
  Run(0.55f);
  EXPECT_EQ(indicator.TimerFill->FillAmount(), 0);
  Run(0.6f);
  EXPECT_EQ(seconds, 0) << "it is over";
}

TEST_F(SlotsTest, OverlayCoversTheSlotWhileItHasItsMarker) {
  IEntity& slot = Slot(0);
  const auto covers = [&] { return IndicatorOf(slot).GetComponentsInChildren<SlotOverlay>().size(); };
  // The second round shows that the overlay can come back, and that the one of the first round is
  // gone and not counted twice.
  for (int round = 0; round < 2; ++round) {
    EXPECT_EQ(covers(), 0u);
    slot.AddComponentOf<SlotOverlayMarker>();
    EXPECT_EQ(covers(), 1u);
    slot.RemoveComponentOf<SlotOverlayMarker>();
    Frame();
  }
}

TEST_F(SlotsTest, ExpiredCooldownIsNotShown) {
  IEntity& slot = Slot(0);
  HudSlotIndicator& indicator = IndicatorOf(slot);
  Cool(slot, 3000, 5);
  Run(0.1f);
  EXPECT_EQ(indicator.TimerFill->FillAmount(), 0);
  EXPECT_EQ(Seconds(indicator), "");
  // A length of zero must not be divided by, or the animator would get an infinite speed.
  indicator.StartTimedAnimation(0);
  EXPECT_TRUE(std::isfinite(SpeedOf(indicator)));
}

TEST_F(SlotsTest, ChargesFillOneAfterTheOther) {
  IEntity& slot = Slot(0, 3);
  HudSlotIndicator& indicator = IndicatorOf(slot);
  ASSERT_EQ(indicator.Pips.size(), 3u);
  // One of three charges is left, so the first pip is full and the cooldown fills the second:
  // after one of two seconds it is at 0.5.
  slot.GetComponentOf<SlotChargesComponent>().Charges = 1;
  Cool(slot, 2000, 0);
  Send<SlotChangedEvent>(slot);
  EXPECT_FALSE(indicator.ChargesRose);
  EXPECT_TRUE(indicator.Pips[0]->Root->ActiveSelf());
  EXPECT_FALSE(indicator.Pips[1]->Root->ActiveSelf());
  Run(1);
  EXPECT_NEAR(indicator.Pips[1]->Fill->GetRectTransform()->AnchorMax().X, 0.5f, 0.02f);
  EXPECT_TRUE(indicator.Pips[1]->Fill->IsActiveAndEnabled());

  slot.AddComponentOf<SlotStockComponent>();
  slot.GetComponentOf<SlotChargesComponent>().Charges = 3;
  Send<SlotChangedEvent>(slot);
  EXPECT_EQ(indicator.Charges, 1);  // unchanged, because no items are left

  for (int max : {2, 1}) {  // the server sends the charges again
    slot.RemoveComponentOf<SlotChargesComponent>();
    slot.AddComponentOf<SlotChargesComponent>([=](auto& state) { state.Max = state.Charges = max; });
    Frame();
    // A slot with a single charge has no pips, and those of the earlier maximum must be gone.
    EXPECT_EQ(indicator.PipContainer->GetTransform()->ChildCount(), max == 1 ? 0 : max);
  }
}

TEST_F(SlotsTest, InvalidNumbersOfChargesDoNoHarm) {
  // The number of pips is limited to 300, as each of them is an object of its own.
  EXPECT_EQ(IndicatorOf(Slot(0, 2000000000)).Pips.size(), 300u);
  IEntity& slot = Slot(1, 3);
  // No pip belongs to a charge of -1, so the cooldown must still run on the fill of the whole slot
  // without reaching for one.
  slot.GetComponentOf<SlotChargesComponent>().Charges = -1;
  Cool(slot, 2000, 0);
  Send<SlotChangedEvent>(slot);
  Run(1);
  EXPECT_NEAR(IndicatorOf(slot).TimerFill->FillAmount(), 0.5f, 0.02f);
}

TEST_F(SlotsTest, EffectShowsItsRemainingTimeBeforeTheCooldown) {
  IEntity& slot = Slot(0);
  slot.AddComponentOf<SlotEffectComponent>([](auto& effect) {
    effect.Duration = 3000;
    effect.Start = GameTime::Now() - 1;
  });
  EXPECT_EQ(Seconds(IndicatorOf(slot)), "2.0");
  EXPECT_FLOAT_EQ(SpeedOf(IndicatorOf(slot)), 0.5f);
  // The cooldown starts during the effect and must not replace its two seconds. It counts in the
  // background: after three seconds, 10 - 3 = 7 are left.
  Cool(slot, 10000, 0);
  EXPECT_EQ(Seconds(IndicatorOf(slot)), "2.0");
  Run(3);
  EXPECT_NEAR(ParseFloat(Seconds(IndicatorOf(slot))), 7, 0.2f) << "then what is left of the cooldown";
  IndicatorOf(slot).StartTimedAnimation(-0.1f);  // an effect that is already over when it arrives
  Run(1);
  EXPECT_NEAR(ParseFloat(Seconds(IndicatorOf(slot))), 6, 0.2f);
  // Removing the component has to stop the display, although about six seconds would be left.
  slot.RemoveComponentOf<SlotCooldownComponent>();
  Run(0.1f);
  EXPECT_EQ(IndicatorOf(slot).TimerFill->FillAmount(), 0) << "the server has ended it early";
  EXPECT_EQ(IndicatorOf(slot).CountdownText->GetComponent<CanvasGroup>()->Alpha, 0);
}

TEST_F(SlotsTest, RateChangesSpeedAndColourOfTheCooldown) {
  IEntity& slot = Slot(0);
  HudSlotIndicator& indicator = IndicatorOf(slot);
  Cool(slot, 4000, 0);
  slot.AddComponentOf<SlotRateComponent>([](auto& rate) { rate.Factor = 2; });
  Send<SlotRateChangedEvent>(slot);
  Run(1);
  EXPECT_TRUE(indicator.ScaledMode);
  // At factor 2 a cooldown of four seconds runs with 2 / 4 = 0.5, and one second uses up half of
  // it. Back at factor 1 the speed is 1 / 4.
  EXPECT_FLOAT_EQ(SpeedOf(indicator), 0.5f);
  EXPECT_EQ(indicator.TimerFill->Color(), indicator.ScaledColor);
  EXPECT_NEAR(indicator.TimerFill->FillAmount(), 0.5f, 0.02f);
  slot.GetComponentOf<SlotRateComponent>().Factor = 1;
  Send<SlotRateChangedEvent>(slot);
  EXPECT_FALSE(indicator.ScaledMode);
  EXPECT_FLOAT_EQ(SpeedOf(indicator), 0.25f);
  slot.AddComponentOf<SlotEffectComponent>([](auto& effect) {
    effect.Duration = 2000;
    effect.Start = GameTime::Now();
  });
  slot.GetComponentOf<SlotRateComponent>().Factor = 2;
  Send<SlotRateChangedEvent>(slot);
  // The rate applies to cooldowns only. An effect of two seconds keeps the speed 1 / 2, where
  // factor 2 would give 1.
  EXPECT_FLOAT_EQ(SpeedOf(indicator), 0.5f) << "what it does lasts as long as before";
}

TEST_F(SlotsTest, SecondsMatchTheCooldownAtAnyRate) {
  IEntity& slot = Slot(0);
  Cool(slot, 20000, 0);
  const auto setRate = [&](float factor) {
    // The component is removed and added anew, and the first call finds none to remove.
    slot.RemoveComponentIfPresent<SlotRateComponent>();
    slot.AddComponentOf<SlotRateComponent>([=](auto& rate) { rate.Factor = factor; });
    Send<SlotRateChangedEvent>(slot);
  };
  setRate(2);
  IndicatorOf(slot).StartTimedAnimation(2);
  Run(3);
  setRate(1);
  Run(13);
  // Three seconds at factor 2 use up 6 of the 20, even while the effect is shown, and 13 at factor
  // 1 leave 20 - 6 - 13 = 1. The fill is then 1 / 20 = 0.05.
  EXPECT_NEAR(ParseFloat(Seconds(IndicatorOf(slot))), 1, 0.3f);
  EXPECT_NEAR(IndicatorOf(slot).TimerFill->FillAmount(), 0.05f, 0.01f);
}

}  // namespace
}  // namespace game
