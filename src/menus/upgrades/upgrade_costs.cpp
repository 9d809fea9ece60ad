/*
 * Turns an `UpgradeRequirement` into the caption, colours and end markers of a price button.
 * `AddParts` has to run first, because it finds the text that the other methods write to.
 * `SetRequirement` then picks a state (hidden, no next level, points missing or price), and the
 * base class helpers draw it.
 */
#include "menus/upgrades/upgrade_costs.h"

#include "framework/entity.h"
#include "menus/items/pending_purchase.h"
#include "menus/upgrades/upgrade_purchase.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/selectable.h"
#include "platform/ui/text.h"
#include "ui/building/ui_tree.h"
#include "ui/input/answer_wait.h"
#include "ui/numbers/number_text.h"
#include "ui/text/color_tags.h"

namespace game {

bool CostAmountView::IsLocked() const {
  // `Module` is optional, so it is tested before it is dereferenced for the second check.
  return PendingPurchaseComponent::IsOn(Module) ||
         (Module && Module->IsAlive() && LevelRequestComponent::IsAwaited(*Module));
}

void CostAmountView::AddParts(std::string_view captionKey) {
  GameObject& object = *GetGameObject();
  object.AddComponent<AnswerWait>()->Longest = AnswerWait::Payment;
  CaptionKeyA = CaptionKeyB = {std::string(captionKey)};
  DefaultCaptionKey = {"upgradeComplete"};
  AmountFormatKey = {"upgradeMissingAmount"};
  // Looked up before `Amount` is created below, so the search can only find the button's own text.
  // All three fields share it, so the last colour given to any of them wins.
  GraphicA = GraphicB = MainText = object.GetComponentInChildren<Text>(true);
  const auto lines = object.AddComponent<VerticalLayoutGroup>();
  lines->SetChildForceExpandHeight(false);
  lines->SetChildAlignment(TextAnchor::MiddleCenter);
  // Reads the button's colour as it is now, so the button must have its final colour before this
  // call.
  const bool isMain = object.GetComponent<Image>()->Color() == UiSurface::Main;
  if (isMain) {
    NormalColour = LockedColour = ReadyColour = UiSurface::TextOnMain;
    MissingColour = Color::Lerp(UiSurface::Foe, UiSurface::TextOnMain, 0.5f);
  }
  AmountHolder = Ui::Hidden(object, "Missing", [&](GameObject& holder) {
    holder.AddComponent<VerticalLayoutGroup>();
    const Ref<Text> amount = Ui::Note(holder, "Amount");
    amount->SetAlignment(TextAnchor::MiddleCenter);
    if (isMain) amount->SetColor(UiSurface::TextOnMain);
  });
}

void CostAmountView::SetCaptionA(std::string_view valueText) {
  MainText->SetContent(FormatText("{0} {1}", CaptionKeyA.Text(), valueText));
}

void CostAmountView::SetCaptionB(std::string_view valueText) {
  MainText->SetContent(FormatText("{0} {1}", CaptionKeyB.Text(), valueText));
}

void CostAmountView::SetAmount(std::int64_t amount) {
  // `true` includes inactive objects, so the amount can be set while its holder is hidden.
  AmountHolder->GetComponentInChildren<Text>(true)->SetContent(
      FormatText(AmountFormatKey.Text(), NumberText::FormatLong(amount)));
}

void CostAmountView::ShowDefault() {
  MainText->SetContent(DefaultCaptionKey.Text());
  Tint(NormalColour);
}

void CostAmountView::SetRequirement(const UpgradeRequirement&) {
  throw NotImplementedError("this price view cannot show what an upgrade needs");
}

void CostAmountView::Tint(const Color& colour) {
  MainText->SetColor(colour);
  GraphicB->SetColor(colour);
  GraphicA->SetColor(colour);
}

/// Adds the parts of the button. Two bars at its ends appear if the player has too little money.
void RequirementViewBase::AddParts(std::string_view captionKey) {
  // Must come first: on a button in the main colour it changes `MissingColour`, which the bars
  // below copy.
  CostAmountView::AddParts(captionKey);
  HighlightRoot = Ui::Child(*GetGameObject(), "Marks", [&](GameObject& marks) {
    // Keeps the vertical layout group of the button from stacking the marks with the caption.
    marks.AddComponent<LayoutElement>()->SetIgnoreLayout(true);
    const auto highlight = marks.AddComponent<RequirementHighlight>();
    const auto add = [&](std::string_view name, RectTransform::Edge side) {
      const Ref<Image> bar = Ui::Picture(marks, name);
      bar->SetColor(MissingColour);
      bar->GetRectTransform()->SetInsetAndSizeFromParentEdge(side, 0, 4);
      bar->GetGameObject()->SetActive(false);
      return bar->GetGameObject();
    };
    highlight->First = add("Left", RectTransform::Edge::Left);
    highlight->Second = add("Right", RectTransform::Edge::Right);
  });
}

void RequirementViewBase::ShowLocked(const Color& colourOfGraphicB) {
  HideHighlights();
  MainText->SetContent(LockedCaptionKey.Text());
  Tint(NormalColour);
  // Overrides the tint just applied. With the fields as `AddParts` sets them, this recolours the
  // caption itself.
  GraphicB->SetColor(colourOfGraphicB);
}

void RequirementViewBase::ShowPrice(std::int32_t needed, std::int32_t available, const LocalizedKey& currency) {
  // Having exactly enough is enough: with 500 needed, 500 available shows the plain price, while
  // 499 marks it as missing.
  const bool isMissing = available < needed;
  SetHighlights(isMissing);
  std::string price = NumberText::FormatInt(needed);
  // The tag colours only the number; the currency name after it keeps the tint set below.
  if (isMissing) price = FormatText("<color=#{0}>{1}</color>", UiColorUtil::ToHex(MissingColour), price);
  SetCaptionB(price + " " + currency.Text());
  Tint(isMissing ? NormalColour : ReadyColour);
}

void RequirementViewBase::SetHighlights(bool shown) {
  if (!HighlightRoot) return;
  for (const auto& part : HighlightRoot->GetComponentsInChildren<RequirementHighlight>()) {
    part->First->SetActive(shown);
    part->Second->SetActive(shown);
  }
}

void RequirementView::SetRequirement(const UpgradeRequirement& requirement) {
  GetGameObject()->SetActive(requirement.Index >= 0);
  if (requirement.Index < 0) return;
  // Without this case a module with no next level would pass the lock check below, as 0 < 0 is
  // false, and show a price.
  if (requirement.StepCount == 0) {
    HideHighlights();
    return ShowDefault();
  }
  // With 3 of 5 points the button is disabled and shows the locked caption; at 5 it is enabled and
  // shows the price.
  const bool isLocked = requirement.Step < requirement.StepCount;
  GetComponent<Selectable>()->SetInteractable(!isLocked);
  if (isLocked) return ShowLocked(LockedColour);
  ShowPrice(requirement.PrimaryNeeded, requirement.PrimaryAvailable, PrimaryCurrencyKey);
}

void RequirementViewCompact::SetRequirement(const UpgradeRequirement& requirement) {
  // Unlike `RequirementView`, hides the button if there is no next level instead of showing the
  // default caption.
  const bool isShown = requirement.Index >= 0 && requirement.StepCount != 0;
  GetGameObject()->SetActive(isShown);
  if (!isShown) return;
  if (requirement.Step < requirement.StepCount) return ShowLocked(Color::White);
  ShowPrice(requirement.SecondaryNeeded, requirement.SecondaryAvailable, SecondaryCurrencyKey);
}

}  // namespace game
