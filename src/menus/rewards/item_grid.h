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

/// Rows that are filled with the cards of a batch. It shows its button when it is full, and can press that itself.
class ItemGrid : public Behaviour, public IComponent {
 public:
  std::vector<Ref<GameObject>> Rows;
  Ref<GameObject> SingleParent;
  int PerRow = 3, FullCount = 0, AutoSubmitCount = 0;
  Ref<GameObject> PartialObject, ConfirmButton, FilledObjectA, FilledObjectB;
  FIELDS(Behaviour, Rows, SingleParent, PerRow, FullCount, AutoSubmitCount, PartialObject, ConfirmButton, FilledObjectA,
         FilledObjectB)
  bool Busy = false;        // while it presses its button
  bool Collecting = false;  // items have arrived, and more of their batch may follow

  static Ref<ItemGrid> Build(GameObject& object);

  int Capacity() const { return PerRow * static_cast<int>(Rows.size()); }
  int RowIndexFor(int index, int total) const;  // four cards stand two and two
  Ref<Transform> RowFor(int index, int total) const;
  Ref<Transform> SingleParentTransform() const;
  void Refresh();

  void Update() override { Refresh(); }

 private:
  int FilledCount() const;
  Routine AutoSubmitRoutine();

  bool autoSubmitted = false;
  bool coversMenu = false;  // then the back action is its own
};

/// On the root of a card, beside its EntityBehaviour.
class GridCard : public Behaviour, public IComponent {
 public:
  Ref<AnimatorResetter> Resetter;
  Ref<Text> Label;             // shows the item's name; may be none
  Ref<SpriteByKeyImage> Icon;  // likewise
  Ref<Behaviour> Intro;        // runs until the item's delay is over; may be none
  Ref<IComponent> GridPart;    // joins the grid's entity; may be none
  bool NudgesAtOnce = false;   // it does not wait for its turn
  FIELDS(Behaviour, Resetter, Label, Icon, Intro, GridPart, NudgesAtOnce)
};

// On an item of a batch.
struct GridItemMarker : PlainComponent, SharedMarker {};  // it gets the usual card
struct GridItemOrder : PlainComponent, SharedMarker {
  std::int32_t Kind = 0;  // higher ones first
  float Time = 0;         // then earlier ones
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
  std::int32_t Priority = 0;  // the item with the lowest speaks for the batch
  FIELDS(PlainComponent, Prefab, Priority)
};
struct GridItemInstance : PlainComponent {
  Ref<GameObject> Instance;
};
struct GridItemValue : PlainComponent {
  std::string Value;
};

/// On any entity: no batch is placed meanwhile.
struct GridBlockComponent : PlainComponent, SharedMarker {
  bool Blocks = true;
  FIELDS(PlainComponent, Blocks)
};

struct GridConfirmEvent : EcsEvent {};                 // from the buttons of the grid
struct GridItemSeenEvent : EcsEvent, SharedMarker {};  // to the server, on each item that has a card
struct GridCollectEvent : EcsEvent {};                 // to the grid

/// To the first of the entities. A handler that clears `Ready` passes the batch on to the next one.
struct GridBatchEvent : EcsEvent {
  bool Ready = true;
  std::vector<std::shared_ptr<IEntity>> Entities;
};

// To an item with a card, in this order: its turn has come, it is about to move, it moves; and its delay is over.
struct GridStaggerEvent : EcsEvent {};
struct GridNudgeEvent : EcsEvent {};
struct GridRelayEvent : EcsEvent {};
struct GridDelayEvent : EcsEvent {};

}  // namespace game
