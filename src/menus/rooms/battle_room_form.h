/*
 * Declares the form on which a player sets up a battle room, along with the events for its buttons
 * and the component that records the map on show. The caller fills the offered modes and their
 * maps, passes settings in to be displayed, and later reads a `BattleRoomSettings` back. Separate
 * handlers cover the choice of a mode, a map and a secondary limit.
 */
#pragma once

#include "framework/entity.h"
#include "model/rooms/battle_room_settings.h"
#include "ui/text/localization.h"

namespace platform {
// Forward declarations are enough for the `Ref` fields below; code that uses members of these
// classes needs their own headers.
class CanvasGroup;
class Selectable;
class Text;
}  // namespace platform

namespace game {

class OptionDropdown;
class SpriteByKeyImage;

/// On the form: the map that it shows.
struct SelectedMapComponent : PlainComponent {
  EntityId MapEntityId = 0;
  FIELDS(PlainComponent, MapEntityId)
};

// Clicks on the form's buttons.
struct BattleRoomFormCreateEvent : EcsEvent {};
struct BattleRoomFormEditEvent : EcsEvent {};
struct BattleRoomFormBackEvent : EcsEvent {};

/// The form with the settings of a battle room.
class BattleRoomFormView : public Behaviour, public IComponent {
 public:
  struct Map {
    EntityId Id = 0;
    std::string Name;
  };

  Ref<CanvasGroup> FormGroup;
  Ref<OptionDropdown> ModeDropdown, MapDropdown, PrimaryLimitDropdown;
  Ref<Text> PrimaryLimitCaption;
  Ref<OptionDropdown> SecondaryLimitDropdown, ExtraDropdown, FlagADropdown, VariantDropdown, FlagBDropdown,
      FlagCDropdown;
  Ref<Selectable> EditButton, CreateButton;
  LocalizedKey UnitText{"roomMinutes"}, ExtraFirstText{"roomNoScoreLimit"};
  LocalizedKey PrimaryCaptionA{"roomPlayers"}, PrimaryCaptionB{"roomPlayersPerSide"};
  Ref<SpriteByKeyImage> MapImage;
  Ref<Text> Message;
  // `MapsByMode`, `OfferedModes` and `FormEntity` are not in this list; the first two are supplied
  // by the caller before `Show`.
  FIELDS(Behaviour, FormGroup, ModeDropdown, MapDropdown, PrimaryLimitDropdown, PrimaryLimitCaption,
         SecondaryLimitDropdown, ExtraDropdown, FlagADropdown, VariantDropdown, FlagBDropdown, FlagCDropdown,
         EditButton, CreateButton, UnitText, ExtraFirstText, PrimaryCaptionA, PrimaryCaptionB, MapImage, Message)
  OrderedMap<BattleModeKind, std::vector<Map>> MapsByMode;
  std::vector<BattleModeKind> OfferedModes;
  std::shared_ptr<IEntity> FormEntity;

  static Ref<BattleRoomFormView> Build(GameObject& object);

  void Show(BattleRoomSettings settings);  // set `OfferedModes` and `MapsByMode` first
  BattleRoomSettings ReadSettings() const;
  // The 0 matches the defaults of `Map::Id` and `SelectedMapComponent::MapEntityId`, so it must
  // not be the id of a real map.
  EntityId MapId() const;  // 0 when the mode has no map

  void OnModeChosen();
  void OnMapChosen();
  void OnSecondaryLimitChosen();

  void Awake() override;

 private:
  BattleModeKind Mode() const;
  void FillMaps(EntityId selected);
  void FillPrimaryLimit(int index, std::int32_t fallback);
  void FillExtra(int index, std::int32_t fallback);
  void UpdateFlagA();
};

}  // namespace game
