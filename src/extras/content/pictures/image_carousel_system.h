/*
 * Declares the handlers for pictures, slots, captions and carousels, with the node types that
 * choose their entities. A node stands for an entity that has all of its `Has` components, so a
 * handler can read these without checking for them. Events lead to the public handlers, and the
 * private helpers do the work behind them.
 */
#pragma once

#include "extras/content/pictures/image_carousel.h"
#include "framework/system.h"

namespace game {

/// Shows pictures from the server, and steps through lists of them.
class ImageCarouselSystem : public EntityLookup {
 public:
  // Must match the trigger names in the animators of the views.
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
  // `Slot` supplies the template id for the items, and each new item is added to `Group`.
  struct NamesNode : Node {
    Has<CarouselNamesComponent> Names;
    Has<CarouselGroupComponent> Group;
    Has<RuntimeImageSlot> Slot;
  };
  struct CarouselNode : Node {
    Has<CarouselItemsComponent> Items;
  };
  // Limits confirmation to open carousels; stepping accepts any CarouselNode.
  struct OpenNode : CarouselNode {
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
  void ForwardRequest(AnyOf<ImageReloadEvent, ImageRetryEvent> event, ViewNode& node);

  void BindSlots(ComponentAddedEvent& event, SlotsNode& node);
  void UnbindSlots(ComponentRemovedEvent& event, SlotsNode& node);
  void CreateItems(ComponentAddedEvent& event, NamesNode& node);
  void AddItemId(ComponentAddedEvent& event, AnyOf<SlotValueNode, ItemValueNode> item);
  void SetCaption(ComponentAddedEvent& event, CaptionNode& node);

  void ClearMarker(AnyOf<CarouselNextEvent, CarouselPreviousEvent, CarouselSelectEvent> event, CarouselNode& carousel);
  void Next(CarouselNextEvent& event, CarouselNode& carousel);
  void Previous(CarouselPreviousEvent& event, CarouselNode& carousel);
  void Select(CarouselSelectEvent& event, CarouselNode& carousel);
  void ConfirmSelection(CarouselConfirmEvent& event, OpenNode& carousel);

 private:
  static void ForEachName(const CarouselNamesComponent& names, const std::function<void(const std::string&)>& use);
  static void Unmark(const CarouselItemsComponent& items);
  // Callers pass 1 or -1. A larger step past an end would still lead to the first or last item,
  // without carrying the rest over.
  void Step(CarouselNode& carousel, int delta);
  // Does not unmark the old item, so ClearMarker has to run first.
  void SelectItem(CarouselNode& carousel, int index);
};

}  // namespace game
