#pragma once

#include "framework/component.h"
#include "menus/upgrades/upgradable_item.h"
#include "platform/ui/event_handlers.h"
#include "ui/text/localization.h"

namespace platform {
class Graphic;
class Text;
}  // namespace platform

namespace game {

class AnimatedFloatText;
class SegmentedBar;
class SpriteByKeyImage;
class StatRowView;

/// The frame of a module in the list, which takes the clicks.
class ItemCellView : public Behaviour,
                     public IPointerEnterHandler,
                     public IPointerExitHandler,
                     public IPointerUpHandler,
                     public IPointerClickHandler {
 public:
  Ref<Graphic> MainGraphic, AltGraphic;
  Color HoverTint{1, 1, 1, 0.6f}, NormalTint = Color::White, BaseColour = Color::White;
  FIELDS(Behaviour, MainGraphic, AltGraphic, HoverTint, NormalTint, BaseColour)
  bool Upgradeable = false, Selected = false;
  UpgradableItem Item;
  std::function<void()> ClickCallback, DoubleClickCallback;

  void Refresh();
  void Select();
  void Deselect();
  void SetColor(const Color& colour);
  void ApplyNormalTint();

  void OnPointerEnter(PointerEventData* data) override;
  void OnPointerExit(PointerEventData* data) override;
  void OnPointerUp(PointerEventData* data) override;
  void OnPointerClick(PointerEventData* data) override;
};

class CurrencyIconView : public Behaviour {
 public:
  Ref<SpriteByKeyImage> Icon;
  Ref<GameObject> ImageObject, Placeholder;
  Ref<Graphic> TintedGraphic;
  Color ColourA = Color::White, ColourB = Color::Gray;
  FIELDS(Behaviour, Icon, ImageObject, Placeholder, TintedGraphic, ColourA, ColourB)

  void Set(std::string_view key, bool useColourA);
};

class CurrencyIconTable : public Behaviour, public IComponent {
 public:
  struct Entry {
    std::uint8_t Key = 0;
    Ref<CurrencyIconView> View;
    RECORD(Key, View)
  };
  std::vector<Entry> Entries;
  FIELDS(Behaviour, Entries)

  Ref<CurrencyIconView> Lookup(std::uint8_t key) const;  // none for an unknown one
};

/// A hull or weapon in short: name, level, main stats.
class UpgradeItemSummary : public Behaviour, public IComponent {
 public:
  Ref<Text> TitleText, ValueText;
  std::vector<Ref<StatRowView>> Rows;
  Ref<AnimatedFloatText> LevelDisplay;
  Ref<Text> CaptionText;
  Ref<SegmentedBar> Bar;
  LocalizedKey CaptionKey;
  FIELDS(Behaviour, TitleText, ValueText, Rows, LevelDisplay, CaptionText, Bar, CaptionKey)
  std::shared_ptr<ItemModelAccessors> Item;

  static Ref<UpgradeItemSummary> Build(GameObject& object);
  void Show(std::shared_ptr<ItemModelAccessors> item, std::string_view captionArgument, std::int32_t level);
  void ShowMarker();
  void HideMarker();
  void SetBar(float value);
};

}  // namespace game
