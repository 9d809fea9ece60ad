#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "model/items/item_slot_components.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/ui_behaviour.h"
#include "services/loop/game_time.h"
#include "services/math/int_range.h"

namespace platform {
class Animator;
class Material;
class RawImage;
class RectTransform;
class Text;
class Texture;
}  // namespace platform

namespace game {

class EntityBehaviour;
class TargetNameView;

/// On the same object as the VirtualListView of the leaderboard.
struct OrderedListRows : Behaviour, IComponent {
  Ref<EntityBehaviour> RowPrefab;
  FIELDS(Behaviour, RowPrefab)
};

// On the entity of the list.
struct VisibleRangeComponent : PlainComponent {
  IntRange Range;
  FIELDS(PlainComponent, Range)
};
struct DebugOverlayComponent : PlainComponent {
  bool Enabled = false;
  FIELDS(PlainComponent, Enabled)
};

struct RowInRangeComponent : PlainComponent {};  // on an entry that is visible

// Data from the server about the player of an entry.
enum class EntryActivity : std::uint8_t { Resting, Searching, Fighting };
NAMES(EntryActivity, Resting, Searching, Fighting)

struct EntryActivityComponent : PlainComponent, SharedMarker {
  EntryActivity Kind = EntryActivity::Resting;
  std::int32_t Players = 0, Capacity = 0;  // in the player's battle
  FIELDS(PlainComponent, Kind, Players, Capacity)
};
struct EntryPayloadEvent : EcsEvent, SharedMarker {
  std::string Payload;
  FIELDS(EcsEvent, Payload)
};
struct EntryPictureComponent : PlainComponent {
  Ref<Texture> Picture;
  FIELDS(PlainComponent, Picture)
};

// Messages to the parents of a row.
struct EntryStartedPlaying {};
struct EntryStoppedPlaying {};

class OrderedEntryView : public UIBehaviour, public IComponent {
 public:
  static constexpr std::string_view PictureState = "Picture", SpeedParameter = "Speed", TriggerA = "Rise",
                                    TriggerB = "Fall";

  Ref<Text> NameText, KindText, DebugLine, DurationText, PairText;
  Ref<RawImage> Picture;
  Ref<platform::Animator> Animator;
  Ref<Material> PlayingMaterial;
  Ref<RectTransform> Placeholder, Marker;
  Ref<GameObject> AltHidden, AltShown;
  Ref<TargetNameView> Person;  // opens the actions for the player
  FIELDS(UIBehaviour, NameText, KindText, DebugLine, DurationText, PairText, Picture, Animator, PlayingMaterial,
         Placeholder, Marker, AltHidden, AltShown, Person)
  bool Playing = false;

  void SetPlaying(bool value);
  void ShowPicture(const Ref<Texture>& texture);
  void MoveMarkerToPlaceholder();
  void HideMarker();
  void ShowFriend(bool isFriend);
  void ShowAlternative();
  void PlayTriggerA();
  void PlayTriggerB();
  void OnRectTransformDimensionsChange() override;  // fits the picture to the row
};

Ref<EntityBehaviour> OrderedEntryPrefab();
void BuildOrderedHead(GameObject& head);  // adds the captions of the columns

}  // namespace game
