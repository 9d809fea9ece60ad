/*
 * Runs the carousel system on entities with hand-built views and checks what components and events
 * do to them. The fixture registers the template and the system before Start; the tests then add
 * views and data, and read the results back at once without advancing a frame. Selection is read
 * both from markers on the item entities and from the index in the items component.
 */
#include "extras/content/pictures/image_carousel_system.h"
#include "framework/framework_test.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/animation/animator.h"
#include "platform/graphics/sprite.h"
#include "platform/runtime/runtime.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"

using namespace game;

namespace {

struct World {
  Runtime runtime;
};
struct CardTemplate : IEntityTemplate {
  TemplateId Id{0x77, "card"};
};

struct ImageCarousel : World, FrameworkTest {
  ImageCarousel() {
    engine.Templates().Register<CardTemplate>();
    engine.RegisterSystem<ImageCarouselSystem>();
    Start();
  }
  // Puts the component on a new game object of its own and adds the same instance to the entity,
  // so the test can go on configuring it through the returned reference.
  template <class T>
  Ref<T> Behave(IEntity& entity) {
    auto behaviour = GameObject::Create("view")->AddComponent<T>();
    entity.AddComponent(behaviour);
    return behaviour;
  }
};

}  // namespace

TEST_F(ImageCarousel, PictureIsDecodedAndShown) {
  auto picture = New<Texture2D>(3, 2);
  IEntity& entity = world.CreateEntity("banner");
  auto view = Behave<RuntimeImageView>(entity);
  view->Image = view->GetGameObject()->AddComponent<Image>();
  view->Animator = view->GetGameObject()->AddComponent<Animator>();
  // Image and Animator are set before this, because the picture is shown as soon as the bytes
  // arrive, and the bytes component is gone afterwards.
  entity.AddComponentOf<ImageBytesComponent>([&](auto& bytes) { bytes.Bytes = picture->EncodeToPng(); });
  EXPECT_EQ(view->Sprite()->Rect(), Rect(0, 0, 3, 2));
  EXPECT_EQ(view->Sprite()->Pivot(), Vector2(0, 0));
  EXPECT_FALSE(entity.HasComponentOf<ImageBytesComponent>());
  entity.RemoveComponentOf<RuntimeImageView>();
  ASSERT_EQ(view->Animator->Writes().size(), 2u);
  EXPECT_EQ(view->Animator->Writes()[0].Name, "Show");
  EXPECT_EQ(view->Animator->Writes()[1].Name, "Hide");
}

TEST_F(ImageCarousel, SelectionContinuesAtTheOtherEnd) {
  IEntity& carousel = world.CreateEntity("carousel");
  // The id matches that of CardTemplate, which the fixture has registered.
  Behave<RuntimeImageSlot>(carousel)->Id = 0x77;
  carousel.AddOwnGroup<CarouselGroupComponent>();
  carousel.AddComponentOf<CarouselNamesComponent>([](auto& names) { names.Names = {"a", "b", "c", "d", "e"}; });
  // This reference serves only until the names are removed; after that the component is fetched
  // again.
  auto& items = carousel.GetComponentOf<CarouselItemsComponent>();
  ASSERT_EQ(items.Items.size(), 5u);
  EXPECT_TRUE(items.Items[2]->IsInSameGroup<CarouselGroupComponent>(carousel));

  // Joins the indices of the marked items, so a single digit also proves that the former selection
  // has lost its marker.
  auto marked = [&] {
    std::string places;
    for (int i = 0; i < 5; ++i) {
      if (items.Items[i]->HasComponentOf<CarouselSelectedMarker>()) places += std::to_string(i);
    }
    return places;
  };
  // Stepping back from the start of five items leads to index 4, and stepping on from 4 leads to
  // 0.
  world.ScheduleEventOfType<CarouselPreviousEvent>(carousel);
  EXPECT_EQ(marked(), "4");
  world.ScheduleEventOfType<CarouselNextEvent>(carousel);
  EXPECT_EQ(marked(), "0");
  CarouselSelectEvent third;
  third.Index = 2;
  world.ScheduleEvent(third, carousel);
  EXPECT_EQ(marked(), "2");
  EXPECT_EQ(items.SelectedIndex, 2);

  world.ScheduleEventOfType<CarouselConfirmEvent>(carousel);
  EXPECT_EQ(marked(), "");
  EXPECT_FALSE(carousel.HasComponentOf<CarouselOpenMarker>());

  // Held so that the old item can still be asked whether it is alive after new names have replaced
  // the list.
  const auto former = items.Items[0];
  carousel.RemoveComponentOf<CarouselNamesComponent>();
  carousel.AddComponentOf<CarouselNamesComponent>([](auto& names) { names.Names = {"f"}; });
  EXPECT_EQ(carousel.GetComponentOf<CarouselItemsComponent>().Items.size(), 1u);
  EXPECT_FALSE(former->IsAlive());
}

TEST_F(ImageCarousel, EachImageSlotHasItsOwnEntity) {
  IEntity& entity = world.CreateEntity("pair");
  auto pair = Behave<ImageSlotPair>(entity);
  for (auto* slot : {&pair->First, &pair->Second}) {
    auto object = GameObject::Create("slot");
    *slot = object->AddComponent<RuntimeImageSlot>();
    (*slot)->Binder = object->AddComponent<EntityBehaviour>();
  }
  // This number does not fit in 32 bits, so a narrowing conversion on the way to the slot would be
  // noticed.
  entity.AddComponentOf<SlotValueComponent>([](auto& value) { value.Value = 1'000'000'000'000; });
  auto bound = pair->Second->Binder->Entity;
  ASSERT_TRUE(bound);
  EXPECT_EQ(bound->Name(), "slot");
  EXPECT_EQ(pair->Second->SlotValue, 1'000'000'000'000);
  EXPECT_EQ(entity.GetComponentOf<CarouselItemIdComponent>().Value, 1'000'000'000'000);
  entity.RemoveComponentOf<SlotValueComponent>();
  entity.AddComponentOf<SlotValueComponent>([](auto& value) { value.Value = 2; });
  EXPECT_EQ(entity.GetComponentOf<CarouselItemIdComponent>().Value, 2);
  // An entity taken from the second slot is refused by the first with an exception.
  EXPECT_THROW(pair->First->Bind(*bound, 1), Error);
  entity.RemoveComponentOf<ImageSlotPair>();
  EXPECT_FALSE(bound->IsAlive());

  auto caption = Behave<ImageCaptionView>(entity);
  caption->Label = caption->GetGameObject()->AddComponent<Text>();
  entity.AddComponentOf<ImageCaptionComponent>([](auto& text) { text.Text = "Harbour"; });
  EXPECT_EQ(caption->Label->Content(), "Harbour");
}
