#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/core/behaviour.h"

namespace platform {
class Text;
}

namespace game {

class AnimatorResetter;
class SpriteByKeyImage;

/// Shows the cards of a batch in rows. A full grid shows its button, and can press the button automatically.
class ItemGrid : public Behaviour, public IComponent {
 public:
  std::vector<Ref<GameObject>> Rows;
  Ref<GameObject> SingleParent;
  int PerRow = 3, FullCount = 0, AutoSubmitCount = 0;
  Ref<GameObject> PartialObject, ConfirmButton, FilledObjectA, FilledObjectB;
  FIELDS(Behaviour, Rows, SingleParent, PerRow, FullCount, AutoSubmitCount, PartialObject, ConfirmButton, FilledObjectA,
         FilledObjectB)
  bool Busy = false;        // while the grid presses its own button
  bool Collecting = false;  // items have arrived, and more items of the batch may follow

  static Ref<ItemGrid> Build(GameObject& object);

  int Capacity() const { return PerRow * static_cast<int>(Rows.size()); }
  int RowIndexFor(int index, int total) const;  // four cards are placed in two rows of two
  Ref<Transform> RowFor(int index, int total) const;
  Ref<Transform> SingleParentTransform() const;
  void Refresh();

  void Update() override { Refresh(); }

 private:
  int FilledCount() const;
  Routine AutoSubmitRoutine();

  bool autoSubmitted = false;
  bool coversMenu = false;  // if true, the back action confirms the grid
};

/// On the root of a card, next to its EntityBehaviour.
class GridCard : public Behaviour, public IComponent {
 public:
  Ref<AnimatorResetter> Resetter;
  Ref<Text> Label;             // optional; shows the item's name
  Ref<SpriteByKeyImage> Icon;  // optional; shows the item's icon
  Ref<Behaviour> Intro;        // optional; enabled until the item's delay is over
  Ref<IComponent> GridPart;    // optional; becomes part of the grid's entity
  bool NudgesAtOnce = false;   // the card's animation does not wait for its turn
  FIELDS(Behaviour, Resetter, Label, Icon, Intro, GridPart, NudgesAtOnce)
};

// On an item of a batch.
struct GridItemMarker : PlainComponent, SharedMarker {};  // the item gets the default card
struct GridItemOrder : PlainComponent, SharedMarker {
  std::int32_t Kind = 0;  // higher kinds are placed first
  float Time = 0;         // of equal kinds, earlier items are placed first
  FIELDS(PlainComponent, Kind, Time)
  bool ComesBefore(const GridItemOrder& other) const {
    return Kind != other.Kind ? Kind > other.Kind : Time < other.Time;
  }
};
struct GridItemTiming : PlainComponent, SharedMarker {
  float Delay = 0, Stagger = 0;  // seconds
  bool UseSingleParent = false;
  FIELDS(PlainComponent, Delay, Stagger, UseSingleParent)
};
struct GridItemSource : PlainComponent {
  Ref<GameObject> Prefab;     // has a GridCard
  std::int32_t Priority = 0;  // the item with the lowest priority receives the GridBatchEvent
  FIELDS(PlainComponent, Prefab, Priority)
};
struct GridItemInstance : PlainComponent {
  Ref<GameObject> Instance;
};
struct GridItemValue : PlainComponent {
  std::string Value;
};

/// On any entity: no batch is placed while `Blocks` is true.
struct GridBlockComponent : PlainComponent, SharedMarker {
  bool Blocks = true;
  FIELDS(PlainComponent, Blocks)
};

struct GridConfirmEvent : EcsEvent {};                 // sent by the buttons of the grid
struct GridItemSeenEvent : EcsEvent, SharedMarker {};  // to the server, on each item that has a card
struct GridCollectEvent : EcsEvent {};                 // to the grid, when all items of a batch have arrived

/// To the first entity of the batch. A handler that clears `Ready` passes the batch on to the next entity.
struct GridBatchEvent : EcsEvent {
  bool Ready = true;
  std::vector<std::shared_ptr<IEntity>> Entities;
};

// To an item with a card.
struct GridStaggerEvent : EcsEvent {};  // the card's turn has come, `Stagger` seconds after the previous card
struct GridNudgeEvent : EcsEvent {};    // follows a moment after the card's turn
struct GridRelayEvent : EcsEvent {};    // starts the card's animation, after a nudge or a click
struct GridDelayEvent : EcsEvent {};    // the item's `Delay` is over

}  // namespace game
