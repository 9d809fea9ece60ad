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

struct DurationText;
class EntityBehaviour;
class TargetNameView;

/// Beside the list view of the leaderboard.
struct OrderedListRows : Behaviour, IComponent {
  Ref<EntityBehaviour> RowPrefab;
  FIELDS(Behaviour, RowPrefab)
};

// On the list's entity.
struct VisibleRangeComponent : PlainComponent {
  IntRange Range;
  FIELDS(PlainComponent, Range)
};
struct DebugOverlayComponent : PlainComponent {
  bool Enabled = false;
  FIELDS(PlainComponent, Enabled)
};

struct RowInRangeComponent : PlainComponent {};  // on an entry that is in view

// What the server tells of an entry's player.
enum class EntryActivity : std::uint8_t { Resting, Searching, Fighting };
NAMES(EntryActivity, Resting, Searching, Fighting)

struct EntryActivityComponent : PlainComponent, SharedMarker {
  EntryActivity Kind = EntryActivity::Resting;
  std::int32_t Players = 0, Capacity = 0;  // of his battle
  FIELDS(PlainComponent, Kind, Players, Capacity)
};
struct EntryDurationComponent : PlainComponent, SharedMarker {
  float Seconds = 0;
  GameTime Start;  // counts while the entity has a ProgressStartedMarker
  FIELDS(PlainComponent, Seconds, Start)
};
struct EntryPayloadEvent : EcsEvent, SharedMarker {
  std::string Payload;
  FIELDS(EcsEvent, Payload)
};
struct EntryPictureComponent : PlainComponent {
  Ref<Texture> Picture;
  FIELDS(PlainComponent, Picture)
};

// Messages to the objects above a row.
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
  Ref<TargetNameView> Person;  // what one can do about him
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
  void OnRectTransformDimensionsChange() override;  // the picture covers the row
};

Ref<EntityBehaviour> OrderedEntryPrefab();
void BuildOrderedHead(GameObject& head);  // the captions of its columns

}  // namespace game
