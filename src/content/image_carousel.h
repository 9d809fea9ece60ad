#pragma once

#include "content/runtime_image.h"
#include "framework/group.h"
#include "framework/system.h"

namespace game {

// ---- what a screen gives to its carousel

struct CarouselNamesComponent : PlainComponent {  // configuration paths of the items
  std::vector<std::string> Names;
  FIELDS(PlainComponent, Names)
};
struct SlotValueComponent : PlainComponent {
  std::int64_t Value = 0;
  FIELDS(PlainComponent, Value)
};
struct ItemValueComponent : PlainComponent {
  std::int64_t Value = 0;
  FIELDS(PlainComponent, Value)
};
struct ImageCaptionComponent : PlainComponent {
  std::string Text;
  FIELDS(PlainComponent, Text)
};

/// The carousel and its items.
class CarouselGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

// ---- what it gets

struct CarouselItemsComponent : PlainComponent {
  std::vector<std::shared_ptr<IEntity>> Items;
  int SelectedIndex = 0;
};
struct CarouselSelectedMarker : PlainComponent {};  // on the item that is shown
struct CarouselOpenMarker : PlainComponent {};      // on the screen, until the selection is confirmed
struct CarouselItemIdComponent : PlainComponent {
  std::int64_t Value = 0;
  FIELDS(PlainComponent, Value)
};

// Of buttons.
struct CarouselPreviousEvent : EcsEvent {};
struct CarouselNextEvent : EcsEvent {};
struct CarouselSelectEvent : EcsEvent {
  int Index = 0;
  FIELDS(EcsEvent, Index)
};
struct CarouselConfirmEvent : EcsEvent {};  // to the carousel and its screen
struct ImageReloadEvent : EcsEvent {};
struct ImageRetryEvent : EcsEvent {};

struct ImageWantedEvent : EcsEvent {};           // the answer to both: somebody may fetch the picture
struct CarouselItemSelectedEvent : EcsEvent {};  // to the carousel and the item
struct CarouselConfirmedEvent : EcsEvent {};     // to the screen and the carousel

/// Shows pictures that come as data, and steps through lists of them.
class ImageCarouselSystem : public EntityLookup {
 public:
  static constexpr std::string_view ShowTrigger = "Show", HideTrigger = "Hide";

  struct ViewNode : Node {
    Has<RuntimeImageView> View;
  };
  struct PictureNode : Node {
    Has<RuntimeImageView> View;
    Has<ImageBytesComponent> Picture;
  };
  struct SlotsNode : Node {
    Has<ImageSlotPair> Slots;
    Has<SlotValueComponent> Value;
  };
  struct PairNode : Node {
    Has<ImageSlotPair> Slots;
  };
  struct NamesNode : Node {
    Has<CarouselNamesComponent> Names;
    Has<CarouselGroupComponent> Group;
    Has<RuntimeImageSlot> Slot;
  };
  struct CarouselNode : Node {
    Has<CarouselItemsComponent> Items;
  };
  struct ScreenNode : Node {
    Has<CarouselOpenMarker> Open;
  };
  struct SlotValueNode : Node {
    Has<SlotValueComponent> Value;
  };
  struct ItemValueNode : Node {
    Has<ItemValueComponent> Value;
  };
  struct CaptionNode : Node {
    Has<ImageCaptionView> View;
    Has<ImageCaptionComponent> Caption;
  };

  ImageCarouselSystem();
  void ShowImage(ComponentAddedEvent& event, PictureNode& node);
  void HideImage(ComponentRemovedEvent& event, ViewNode& node);
  template <class Event>
  void ForwardRequest(Event&, ViewNode& node) {
    ScheduleEventOfTypeOnNode<ImageWantedEvent>(node);
  }

  void BindSlots(ComponentAddedEvent& event, SlotsNode& node);
  void UnbindSlots(ComponentRemovedEvent& event, PairNode& node);
  void CreateItems(ComponentAddedEvent& event, NamesNode& node);
  template <class N>
  void AddItemId(ComponentAddedEvent&, N& node) {
    AddItemId(*node.Entity, node.Value->Value);
  }
  void SetCaption(ComponentAddedEvent& event, CaptionNode& node);

  template <class Event>
  void ClearMarker(Event&, CarouselNode& carousel) {
    ClearMarker(*carousel.Items);
  }
  void Next(CarouselNextEvent& event, CarouselNode& carousel);
  void Previous(CarouselPreviousEvent& event, CarouselNode& carousel);
  void Select(CarouselSelectEvent& event, CarouselNode& carousel);
  void ConfirmSelection(CarouselConfirmEvent& event, CarouselNode& carousel, ScreenNode& screen);

 private:
  static void ForEachName(const CarouselNamesComponent& names, const std::function<void(const std::string&)>& use);
  static void AddItemId(IEntity& entity, std::int64_t value);
  static void ClearMarker(const CarouselItemsComponent& items);
  void Step(CarouselNode& carousel, int delta);
  void SelectItem(CarouselNode& carousel, int index);
};

}  // namespace game
