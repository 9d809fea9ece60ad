/*
 * Turns picture bytes into sprites, gives picture slots their own entities, and runs carousels
 * whose items are entities created from a list of names. CreateItems builds the item list and
 * opens the carousel. The next, previous and select events then pass through ClearMarker to
 * SelectItem, which moves the index and the marker and announces the item; ConfirmSelection closes
 * the carousel. These handlers share CarouselItemsComponent, whose index must still point to the
 * old item when ClearMarker runs.
 */
#include "extras/content/pictures/image_carousel_system.h"

#include "platform/animation/animator.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/text.h"

namespace game {

REGISTER(CarouselGroupComponent);
REGISTER(CarouselNamesComponent);
REGISTER(SlotValueComponent);
REGISTER(ItemValueComponent);
REGISTER(ImageCaptionComponent);
REGISTER(ImageBytesComponent);

ImageCarouselSystem::ImageCarouselSystem() {
  On<&ImageCarouselSystem::ShowImage>();
  On<&ImageCarouselSystem::HideImage>();
  On<&ImageCarouselSystem::ForwardRequest>();
  On<&ImageCarouselSystem::BindSlots>();
  On<&ImageCarouselSystem::UnbindSlots>();
  On<&ImageCarouselSystem::CreateItems>();
  On<&ImageCarouselSystem::AddItemId>();
  On<&ImageCarouselSystem::SetCaption>();
  On<&ImageCarouselSystem::ClearMarker>();
  // ClearMarker finds the old item through SelectedIndex, which these three handlers change. If it
  // ran after them, it would unmark the new item and leave the old one marked.
  On<&ImageCarouselSystem::Next>().After<&ImageCarouselSystem::ClearMarker>();
  On<&ImageCarouselSystem::Previous>().After<&ImageCarouselSystem::ClearMarker>();
  On<&ImageCarouselSystem::Select>().After<&ImageCarouselSystem::ClearMarker>();
  On<&ImageCarouselSystem::ConfirmSelection>();
}
INSTALL("MenuScreensInstaller.Install", 500, ImageCarouselSystem);

void ImageCarouselSystem::ShowImage(ComponentAddedEvent&, PictureNode& node) {
  node.View->Animator->SetTrigger(ShowTrigger);
  // The size of 1 by 1 is only a start: LoadImage gives the texture the size of the picture, so
  // the area must be read after it. A picture of 640 by 480 gives the area (0, 0, 640, 480).
  auto texture = New<Texture2D>(1, 1);
  texture->LoadImage(node.Picture->Bytes);
  const Rect area(0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height()));
  node.View->SetSprite(Sprite::Create(texture, area, Vector2(0, 0)));
  node.Entity->RemoveComponentOf<ImageBytesComponent>();
}

// ViewNode does not include ImageBytesComponent, so the removal of that component in ShowImage
// does not hide the picture again.
void ImageCarouselSystem::HideImage(ComponentRemovedEvent&, ViewNode& node) {
  if (node.View->Animator) node.View->Animator->SetTrigger(HideTrigger);  // null if the object is being destroyed, too
}

void ImageCarouselSystem::ForwardRequest(AnyOf<ImageReloadEvent, ImageRetryEvent>, ViewNode& node) {
  ScheduleEventOfTypeOnNode<ImageWantedEvent>(node);
}

void ImageCarouselSystem::SetCaption(ComponentAddedEvent&, CaptionNode& node) {
  node.View->Label->SetContent(node.Caption->Text);
}

void ImageCarouselSystem::BindSlots(ComponentAddedEvent&, SlotsNode& node) {
  for (const Ref<RuntimeImageSlot>& slot : {node.Slots->First, node.Slots->Second}) {
    // Both slots get the same value, but each gets a new entity of its own, which Unbind deletes
    // later.
    slot->Bind(CreateEntity(slot->Name()), node.Value->Value);
  }
}

void ImageCarouselSystem::UnbindSlots(ComponentRemovedEvent&, SlotsNode& node) {
  for (const Ref<RuntimeImageSlot>& slot : {node.Slots->First, node.Slots->Second}) {
    if (slot) slot->Unbind();
  }
}

void ImageCarouselSystem::ForEachName(const CarouselNamesComponent& names,
                                      const std::function<void(const std::string&)>& use) {
  // Loops over a copy, so the loop stays valid even if `use` leads to a change of the component's
  // list.
  for (const std::string& name : std::vector(names.Names)) use(name);
}

void ImageCarouselSystem::CreateItems(ComponentAddedEvent&, NamesNode& node) {
  if (auto* former = node.Entity->TryGetComponentOf<CarouselItemsComponent>()) {
    // The list is emptied before the first deletion, so code that runs during a deletion does not
    // find half-deleted items in it. Items that are no longer alive are skipped.
    for (const auto& item : std::exchange(former->Items, {})) {
      if (item->IsAlive()) DeleteEntity(*item);
    }
    node.Entity->RemoveComponentOf<CarouselItemsComponent>();
  }
  std::vector<std::shared_ptr<IEntity>> items;
  ForEachName(*node.Names, [&](const std::string& name) {
    IEntity& item = CreateEntityFromTemplateId(node.Slot->Id, name);
    node.Group->AddTo(item);
    items.push_back(item.Share());
  });
  node.Entity->AddComponentOf<CarouselItemsComponent>(
      [&](CarouselItemsComponent& component) { component.Items = std::move(items); });
  node.Entity->AddComponentIfAbsent<CarouselOpenMarker>();
}

void ImageCarouselSystem::AddItemId(ComponentAddedEvent&, AnyOf<SlotValueNode, ItemValueNode> item) {
  item.Entity->RemoveComponentIfPresent<CarouselItemIdComponent>();  // the component of an earlier value
  // One generic lambda serves both node types, because each has a `Value` component with a `Value`
  // field.
  item.Entity->AddComponentOf<CarouselItemIdComponent>(
      [&](CarouselItemIdComponent& id) { item.Visit([&](auto& node) { id.Value = node.Value->Value; }); });
}

void ImageCarouselSystem::ClearMarker(AnyOf<CarouselNextEvent, CarouselPreviousEvent, CarouselSelectEvent>,
                                      CarouselNode& carousel) {
  Unmark(*carousel.Items);
}
void ImageCarouselSystem::Unmark(const CarouselItemsComponent& items) {
  // In an empty list, even index 0 has no item.
  if (!items.Items.empty()) At(items.Items, items.SelectedIndex)->RemoveComponentIfPresent<CarouselSelectedMarker>();
}

void ImageCarouselSystem::Next(CarouselNextEvent&, CarouselNode& carousel) { Step(carousel, 1); }
void ImageCarouselSystem::Previous(CarouselPreviousEvent&, CarouselNode& carousel) { Step(carousel, -1); }
void ImageCarouselSystem::Select(CarouselSelectEvent& event, CarouselNode& carousel) {
  SelectItem(carousel, event.Index);
}

void ImageCarouselSystem::Step(CarouselNode& carousel, int delta) {
  const int count = static_cast<int>(carousel.Items->Items.size());
  if (count == 0) return;
  int index = carousel.Items->SelectedIndex + delta;
  // Wraps at both ends: with 3 items, 2 + 1 = 3 becomes 0, and 0 - 1 = -1 becomes 2.
  SelectItem(carousel, index >= count ? 0 : index < 0 ? count - 1 : index);
}

void ImageCarouselSystem::SelectItem(CarouselNode& carousel, int index) {
  const std::shared_ptr<IEntity> item = At(carousel.Items->Items, index);
  carousel.Items->SelectedIndex = index;
  item->AddComponentIfAbsent<CarouselSelectedMarker>();
  NewEventOfType<CarouselItemSelectedEvent>().AttachNode(carousel).Attach(item).Schedule();
}

void ImageCarouselSystem::ConfirmSelection(CarouselConfirmEvent&, OpenNode& carousel) {
  // OpenNode needs this marker, so another confirmation finds no node until CreateItems adds the
  // marker again. SelectedIndex is kept, so a later step continues from the confirmed item.
  carousel.Entity->RemoveComponentOf<CarouselOpenMarker>();
  Unmark(*carousel.Items);
  ScheduleEventOfTypeOnNode<CarouselConfirmedEvent>(carousel);
}

}  // namespace game
