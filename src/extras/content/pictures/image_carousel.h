#pragma once

#include "extras/content/pictures/runtime_image.h"
#include "framework/event.h"
#include "framework/group.h"

namespace game {

// Components from the server: pictures, and lists of pictures.
struct CarouselNamesComponent : PlainComponent, SharedMarker {  // configuration paths of the items
  std::vector<std::string> Names;
  FIELDS(PlainComponent, Names)
};
struct SlotValueComponent : PlainComponent, SharedMarker {
  std::int64_t Value = 0;
  FIELDS(PlainComponent, Value)
};
struct ItemValueComponent : PlainComponent, SharedMarker {
  std::int64_t Value = 0;
  FIELDS(PlainComponent, Value)
};
struct ImageCaptionComponent : PlainComponent, SharedMarker {
  std::string Text;
  FIELDS(PlainComponent, Text)
};

/// Groups a carousel with its items.
class CarouselGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

// Components that the carousel's system adds.
struct CarouselItemsComponent : PlainComponent {
  std::vector<std::shared_ptr<IEntity>> Items;
  int SelectedIndex = 0;
};
struct CarouselSelectedMarker : PlainComponent {};  // on the item that is shown
struct CarouselOpenMarker : PlainComponent {};      // on the carousel, until the selection is confirmed
struct CarouselItemIdComponent : PlainComponent {
  std::int64_t Value = 0;
  FIELDS(PlainComponent, Value)
};

// Sent by buttons.
struct CarouselPreviousEvent : EcsEvent {};
struct CarouselNextEvent : EcsEvent {};
struct CarouselSelectEvent : EcsEvent {
  int Index = 0;
  FIELDS(EcsEvent, Index)
};
struct CarouselConfirmEvent : EcsEvent {};
struct ImageReloadEvent : EcsEvent {};
struct ImageRetryEvent : EcsEvent {};

struct ImageWantedEvent : EcsEvent {};  // requests the picture; sent after ImageReloadEvent and ImageRetryEvent
struct CarouselItemSelectedEvent : EcsEvent {};  // sent to the carousel and the item
struct CarouselConfirmedEvent : EcsEvent {};     // sent to the carousel

}  // namespace game
