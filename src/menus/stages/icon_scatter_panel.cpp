/*
 * Scatters the icons of a stage layout over concentric rings and lets the player select one. Setup
 * drives the work: BuildIcons assigns each entry to a ring, Relayout gives each icon a saved or
 * random place, ShowStage fades the rings, and FillBadges sets what each icon shows. Places are
 * stored in the preferences as fractions of the ring radius, together with the layout number they
 * belong to. Rings must run from the smallest to the largest, since the search for free cells and
 * the scaling in Update take the last one as the outermost.
 */
#include "menus/stages/icon_scatter_panel.h"

#include <algorithm>

#include "audio/menu/menu_sounds.h"
#include "content/pictures/sprite_by_key_image.h"
#include "framework/nodes/part_of.h"
#include "menus/stages/stage_mode_panel.h"
#include "platform/animation/animator.h"
#include "platform/audio/audio_source.h"
#include "platform/machine/preferences.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/toggle.h"
#include "ui/animation/callback_relay.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {

namespace {

int WidthOf(const Ref<GameObject>& object) { return TruncToInt32(object->GetComponent<RectTransform>()->Rect().Width); }

// Swaps a random cell of the unshuffled front part into its last place, then shortens that part by
// one. The minimum covers a random value of exactly 1, which for 10 cells would give index 10.
void Shuffle(std::vector<Vector2>& cells) {
  for (int count = static_cast<int>(cells.size()); count > 1; --count) {
    std::swap(cells[std::min(TruncToInt32(Random::Value() * static_cast<float>(count)), count - 1)], cells[count - 1]);
  }
}

/// Removes a random cell and returns it. Returns the centre if no cell is left.
Vector2 TakeRandom(std::vector<Vector2>& cells) {
  if (cells.empty()) return {};
  // Multiplying by the size minus one keeps the index valid up to a random value of 1: for 5
  // cells, 0.9 gives 3 and 1 gives 4.
  const int index = TruncToInt32(Random::Value() * static_cast<float>(cells.size() - 1));
  const Vector2 cell = cells[index];
  // Removing the cell prevents a second icon from drawing the same one.
  cells.erase(cells.begin() + index);
  return cell;
}

}  // namespace

void IconScatterPanel::Setup(const StageLayout& layout, const IEntity& progression) {
  const std::int64_t number = PartOf<LayoutNumberComponent>(progression).Value;
  const int stage = PartOf<StageComponent>(progression).Stage;
  BuildIcons(layout, static_cast<std::int32_t>(number));
  Relayout(static_cast<std::int32_t>(number));
  // Stored after Relayout, which compares the old number with the new one. Stored earlier, a new
  // layout would pass as the current one and take over the old places.
  PlayerPrefs::SetInt(LayoutKey, static_cast<std::int32_t>(number));
  PlayerPrefs::Save();
  ShowStage(stage);
  // Needs the icons from BuildIcons, because entries and icons are matched by index.
  FillBadges(layout, PartOf<CollectedComponent>(progression), stage);
  // Adds as unsigned numbers, so the sum wraps instead of overflowing and the remainder is not
  // negative. Number 7 and id 12 with 3 variants give 19 % 3 = 1. The maximum avoids a division by
  // zero.
  const auto variant = (static_cast<std::uint64_t>(number) + static_cast<std::uint64_t>(progression.Id())) %
                       std::max(1, Background->VariantCount());
  Background->SetByIndex(static_cast<int>(variant));
}

/// Creates the icons. Keeps the previous icons if the new layout needs the same icons in the same rings.
void IconScatterPanel::BuildIcons(const StageLayout& layout, std::int32_t layoutNumber) {
  std::vector<int> rings;
  // If stage 0 ends at index 2 and stage 1 at index 5, the rings are 0, 0, 0, 1, 1, 1. Stages
  // beyond the last ring share it. The loop ends only if the stages together cover all entries.
  for (int stage = 0; std::ssize(rings) < std::ssize(layout.Entries); ++stage) {
    const int ring = std::min(stage, static_cast<int>(Rings.size()) - 1);
    while (std::ssize(rings) <= layout.LastIndexIn(stage)) rings.push_back(ring);
  }
  if (std::ranges::equal(rings, Icons, {}, {}, [](auto& icon) { return icon->SlotIndex; })) return;
  // Empties the member before the old objects are destroyed, so Icons does not keep references to
  // them.
  for (auto& icon : std::exchange(Icons, {})) Destroy(icon->GetGameObject());
  Random::SetSeed(layoutNumber);
  for (int ring : rings) {
    auto icon = Instantiate(IconPrefab, GetTransform())->GetComponent<ScatterIcon>();
    icon->SlotIndex = ring;
    icon->BindToggles(
        [self = Ref<IconScatterPanel>(this)](auto& toggled, bool isOn) { self->OnToggleChanged(toggled, isOn); });
    icon->RegisterToggles(GetComponent<ToggleGroup>());
    Icons.push_back(icon);
  }
}

void IconScatterPanel::Relayout(std::int32_t layoutNumber) {
  // Saved places count only for the layout they were made for; otherwise each icon draws a new
  // one.
  const bool isCurrent = PlayerPrefs::HasKey(LayoutKey) && PlayerPrefs::GetInt(LayoutKey) == layoutNumber;
  Cells free = ComputeFreeCells();
  for (int i = 0; i < std::ssize(Icons); ++i) {
    const int ring = Icons[i]->SlotIndex;
    std::optional<Vector2> place = isCurrent ? TryLoadPosition(i) : std::nullopt;
    if (!place) {
      place = TakeRandom(At(free, ring));
      PlayerPrefs::SetString(PositionKey(i), FormatText("{0}|{1}", place->X, place->Y));
    }
    // The place is a fraction of the radius: 0.5 in a ring of radius 200 becomes 100.
    Icons[i]->GetComponent<RectTransform>()->SetAnchoredPosition(*place * static_cast<float>(RingRadius(ring)));
  }
}

std::optional<Vector2> IconScatterPanel::TryLoadPosition(int icon) {
  // Accepts a decimal comma as well, so "0,5|-0,25" is read as 0.5 and -0.25.
  const std::string text = ReplaceAll(PlayerPrefs::GetString(PositionKey(icon)), ",", ".");
  const std::size_t bar = text.find('|');
  Vector2 place;
  if (bar == text.npos || !TryParseFloat(text.substr(0, bar), place.X) || !TryParseFloat(text.substr(bar + 1), place.Y))
    return {};
  // A length above 1 would lie outside the ring, so Relayout draws a new place instead.
  return place.Magnitude() <= 1 ? std::optional(place) : std::nullopt;
}

int IconScatterPanel::RingRadius(int ring) const {
  return TruncToInt32(At(Rings, ring)->GetComponent<RectTransform>()->Rect().Width / 2);
}

// Keeps a band of one step on both sides of each ring's edge free, so icons do not cover the edge.
// With radii 100 and 200 and a step of 32, distance 60 gives ring 0, 90 gives -1, and 150 gives
// ring 1. The radii must ascend.
int IconScatterPanel::RingOf(const Vector2& point, int step, const std::vector<int>& radii) {
  const float distance = point.Magnitude();
  for (int ring = 0; ring < std::ssize(radii); ++ring) {
    if (distance <= static_cast<float>(radii[ring] - step)) return ring;
    if (distance <= static_cast<float>(radii[ring] + step)) break;
  }
  return -1;
}

IconScatterPanel::Cells IconScatterPanel::ComputeFreeCells() const {
  Cells cells(Rings.size());
  const int step = WidthOf(IconPrefab);
  // A step of 0 would keep the loops below from advancing.
  if (step < 1 || Rings.empty()) return cells;
  std::vector<int> radii;
  for (int ring = 0; ring < std::ssize(Rings); ++ring) radii.push_back(RingRadius(ring));
  for (int x = -radii.back(); x < radii.back(); x += step) {
    for (int y = -radii.back(); y < radii.back(); y += step) {
      const Vector2 point(static_cast<float>(x), static_cast<float>(y));
      if (int ring = RingOf(point, step, radii); ring >= 0)
        cells[ring].push_back(point / static_cast<float>(radii[ring]));
    }
  }
  for (auto& ring : cells) Shuffle(ring);
  return cells;
}

void IconScatterPanel::ShowStage(int stage) {
  const Ref<GameObject>& wanted = At(Rings, std::clamp(stage, 0, static_cast<int>(Rings.size()) - 1));
  for (auto& ring : Rings) {
    // Captures the reference by value, because the action runs after the fade, when the loop
    // variable is gone.
    if (ring != wanted && ring->ActiveSelf()) CallbackRelay::HideThen(ring, [ring] { ring->SetActive(false); });
  }
  const bool isFadingOut =
      std::exchange(wanted->GetComponent<CallbackRelay>()->Action, nullptr) && wanted->ActiveSelf();
  wanted->SetActive(true);
  if (!isFadingOut) return;
  // Clears a hide request that the animator may not have used yet, so it cannot follow the show
  // request.
  wanted->GetComponent<Animator>()->ResetTrigger(HideTrigger);
  wanted->GetComponent<Animator>()->SetTrigger(ShowTrigger);
}

void IconScatterPanel::FillBadges(const StageLayout& layout, const CollectedComponent& collected, int stage) {
  const int last = layout.LastIndexIn(stage);
  for (int i = 0; i < std::ssize(layout.Entries); ++i) {
    const ListEntryState& entry = layout.Entries[i];
    const int mode = i > last                    ? ScatterIcon::Plain
                     : collected.Contains(entry) ? ScatterIcon::Marked
                                                 : ScatterIcon::Selectable;
    At(Icons, i)->Show(entry, mode);
    // Moves the icons that can be selected behind their siblings in order, which draws them on
    // top.
    if (mode == ScatterIcon::Selectable) Icons[i]->GetTransform()->SetAsLastSibling();
  }
  // Clears the selection before the toggles go off, so OnToggleChanged finds nothing selected and
  // does not report the change again.
  if (Selected) SetSelected(nullptr);
  for (auto& toggle : GetComponent<ToggleGroup>()->ActiveToggles()) toggle->SetIsOn(false);
}

void IconScatterPanel::SetAllBadges(int mode) {
  for (auto& icon : Icons) icon->SetChosenToggleInteractable(mode == StageModePanel::Missing);
}

void IconScatterPanel::OnToggleChanged(const Ref<ScatterIcon>& icon, bool isOn) {
  Ref<ToggleGroup> group = GetComponent<ToggleGroup>();
  if (!isOn) {
    // When the player moves from one icon to another, the old toggle goes off while the new one is
    // on. The selection is then kept.
    if (!group->AnyTogglesOn() && Selected) SetSelected(nullptr);
    return;
  }
  // Set before the other toggles are switched off, because their changes come back to this method.
  SetSelected(icon);
  for (auto& toggle : group->ActiveToggles()) {
    if (toggle != icon->ChosenToggle) toggle->SetIsOn(false);
  }
  MenuSoundSet::Get()->Selection()->Stop();
  MenuSoundSet::Get()->Selection()->Play();
}

void IconScatterPanel::SetSelected(const Ref<ScatterIcon>& icon) {
  Selected = icon;
  if (SelectionChanged) SelectionChanged(icon);
}

// Shrinks the panel to fit but does not enlarge it: a height of 450 for an outer ring of 600 gives
// a scale of 0.75.
void IconScatterPanel::Update() {
  const float room = GetComponent<RectTransform>()->Rect().Height;
  GetTransform()->SetLocalScale(Vector3::One * std::min(1.0f, room / static_cast<float>(WidthOf(Rings.back()))));
}

/// Builds the rings in front of a picture that fills the object.
Ref<IconScatterPanel> IconScatterPanel::Build(GameObject& object, int stages) {
  constexpr float iconSize = 32, ringWidth = 200;
  const Ref<SpriteByKeyImage> background = Ui::Icon(object, "Background");
  background->Keys = background->Names = {"stage_map_desert", "stage_map_forest", "stage_map_snow"};
  background->GetGameObject()->AddComponent<AspectRatioFitter>()->SetAspectMode(AspectMode::EnvelopeParent);
  GameObject& rings = *Ui::Child(object, "Rings");
  auto panel = rings.AddComponent<IconScatterPanel>();
  panel->Background = background;
  // Allows the state without a selected icon, which FillBadges restores on each setup.
  rings.AddComponent<ToggleGroup>()->AllowSwitchOff = true;
  for (int stage = 1; stage <= stages; ++stage) {
    const Ref<SpriteByKeyImage> ring =
        WidgetTree::Sign(rings, FormatText("Ring{0}", stage), "stage_ring", UiSurface::Text);
    // Widths grow by 200 per stage, so three rings have the radii 100, 200 and 300 and are added
    // in the ascending order that RingOf needs.
    Ui::Place(*ring->GetGameObject(), {0.5f, 0.5f}, {}, Vector2(ringWidth, ringWidth) * static_cast<float>(stage));
    panel->Rings.push_back(CallbackRelay::AddFading(ring->GetGameObject()));
    // Rings start hidden; ShowStage activates the one that is wanted.
    panel->Rings.back()->SetActive(false);
  }
  panel->IconPrefab = StatusBadgePrefab();
  Ui::Place(*panel->IconPrefab, {0.5f, 0.5f}, {}, {iconSize, iconSize});
  for (auto& picture : panel->IconPrefab->GetTransform()->Children()) Ui::Fill(*picture->GetGameObject());
  return panel;
}

}  // namespace game
