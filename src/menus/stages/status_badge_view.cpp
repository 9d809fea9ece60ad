/*
 * Shows the state of one stage entry as a badge: one of three pictures or two toggles, with a
 * tooltip. Show stores the state and mode, hides all five parts and turns on the one that fits;
 * StatusText then derives the tooltip from the same two values. In Selectable mode IsNotable
 * decides between the toggles, and the chosen one is remembered for SetChosenToggleInteractable.
 * StatusBadgePrefab builds the objects that these methods expect.
 */
#include "menus/stages/status_badge_view.h"

#include "audio/menu/menu_sounds.h"
#include "menus/items/item_model_provider.h"
#include "platform/audio/audio_source.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/toggle.h"
#include "ui/building/control_look.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/tooltips/tooltip.h"

namespace game {

namespace {

// Throws for an empty optional. The result refers into `value`, so it must not outlive it.
template <class T>
const T& Given(const std::optional<T>& value) {
  if (!value) ThrowNullReference("state of an entry");
  return *value;
}

std::string NameOf(const std::optional<IdAmount>& item) {
  auto model = StatusBadgeView::ItemModels->GetOrCreate(Given(item).Id);
  return model ? model->Name() : "";  // the item may not be on the market
}

std::string Counted(const LocalizedKey& caption, std::int64_t count) {
  return StatusBadgeView::Capitalize(caption.Text()) + ": " + ToText(count);
}

}  // namespace

// `state` may be empty in Plain mode; in other modes an empty one throws, after the parts have
// been hidden. A mode other than the three leaves all parts hidden.
void StatusBadgeView::Show(const std::optional<ListEntryState>& state, int mode) {
  State = state;
  Mode = mode;
  PlainBadge->SetActive(false);
  UiExt::SetActive(*ToggleA, false);
  UiExt::SetActive(*ToggleB, false);
  QuietBadge->SetActive(false);
  NotableBadge->SetActive(false);
  if (mode == Plain) {
    PlainBadge->SetActive(true);
  } else if (mode == Selectable) {
    ChosenToggle = Given(state).IsNotable() ? ToggleB : ToggleA;
    UiExt::SetActive(*ChosenToggle, true);
    ChosenToggle->SetIsOn(false);
  } else if (mode == Marked) {
    (Given(state).IsNotable() ? NotableBadge : QuietBadge)->SetActive(true);
  }
  GetComponent<TooltipSource>()->Text = StatusText(state, mode);
}

std::string StatusBadgeView::StatusText(const std::optional<ListEntryState>& state, int mode) const {
  if (mode == Plain) return ModeZeroKey.Text();
  // Given checks the optional once, so the branches can read `state` directly. The two name
  // branches also throw if their RefA or RefB is empty.
  switch (Given(state).StatusCode()) {
    case ListEntryState::FirstCount:
      return Counted(CountKey1, state->CountA);
    case ListEntryState::SecondCount:
      return Counted(CountKey2, state->CountB);
    case ListEntryState::ThirdCount:
      return Counted(CountKey4, state->CountC);
    case ListEntryState::Container:
      return Capitalize(NameOf(state->RefA));
    case ListEntryState::Progress:
      return NameOf(state->RefB);
    default:
      return {};
  }
}

std::string StatusBadgeView::Capitalize(std::string_view text) {
  if (text.empty()) return {};
  const std::string first = TextCut(text, 0, 1);
  // Example: "GOLD coins" becomes "Gold coins". The rest starts after the bytes of `first`, not at
  // index 1, so a first character of several bytes is not split.
  return ToUpper(first, Culture::Current()) + ToLower(text.substr(first.size()), Culture::Current());
}

// Adds listeners on each call, so binding the same badge twice would report a change twice.
void StatusBadgeView::BindToggles(ToggleCallback callback) {
  auto tell = [view = Ref<StatusBadgeView>(this), callback = std::move(callback)](bool isOn) { callback(view, isOn); };
  for (const auto& toggle : {ToggleA, ToggleB}) {
    toggle->OnValueChanged.AddListener(tell);
    // Captures the toggle by value, because the loop's list is gone when the listener runs.
    toggle->OnValueChanged.AddListener([toggle](bool isOn) { ControlLook::SetChosen(*toggle, isOn); });
  }
}

void StatusBadgeView::RegisterToggles(const Ref<ToggleGroup>& group) {
  group->RegisterToggle(ToggleA);
  group->RegisterToggle(ToggleB);
}

void StatusBadgeView::SetChosenToggleInteractable(bool value) {
  // Empty until the first Show in Selectable mode; a later Show in another mode keeps the last
  // toggle.
  if (ChosenToggle) ChosenToggle->SetInteractable(value);
}

void StatusBadgeView::PlaySelectSound() {
  if (Mode != Selectable) return;
  const Ref<AudioSource> sound = MenuSoundSet::Get()->Selection();
  // Stopping first makes the sound start again from the beginning when choices follow each other
  // quickly.
  sound->Stop();
  sound->Play();
}

Ref<GameObject> StatusBadgePrefab() {
  return GameObject::Prefab("StatusBadge", [](GameObject& badge) {
    badge.AddComponent<RectTransform>();
    badge.AddComponent<TooltipSource>();
    auto view = badge.AddComponent<StatusBadgeView>();
    auto picture = [&](const char* name, const char* icon, const Color& color) {
      const Ref<SpriteByKeyImage> sign = WidgetTree::Sign(badge, name, icon, color);
      sign->GetComponent<Image>()->RaycastTarget = true;
      return sign->GetGameObject();
    };
    auto choice = [&](const char* name, const char* icon, const Color& color) {
      Ref<Toggle> toggle;
      Ui::Child(badge, name, [&](GameObject& object) {
        object.AddComponent<Image>()->SetColor(Color::Clear);  // invisible; receives the pointer on the whole badge
        toggle = object.AddComponent<Toggle>();
        const Ref<SpriteByKeyImage> sign = WidgetTree::Sign(object, "Sign", icon, color);
        ControlLook::AddTo(object);
      });
      return toggle;
    };
    view->PlainBadge = picture("Plain", "lock", UiSurface::Line);
    view->ToggleA = choice("Choice", "place", UiSurface::Text);
    view->ToggleB = choice("NotableChoice", "gift", UiSurface::Main);
    view->QuietBadge = picture("Quiet", "check", UiSurface::Own);
    view->NotableBadge = picture("Notable", "check", UiSurface::Main);
    view->CountKey1 = {"statusCredits"};
    view->CountKey2 = {"statusGems"};
    view->CountKey4 = {"statusEnergy"};
    view->ModeZeroKey = {"statusEmpty"};
    // Both toggles are wired, because either can become the chosen one; PlaySelectSound checks the
    // mode itself.
    for (auto& toggle : {view->ToggleA, view->ToggleB})
      toggle->OnValueChanged.Wire(view, &StatusBadgeView::PlaySelectSound);
  });
}

}  // namespace game
