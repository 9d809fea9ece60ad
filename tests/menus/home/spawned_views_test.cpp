/*
 * Checks that a place in the menu creates one view for each marked entity and fills it from
 * whatever data components that entity has. The prefab is put together by hand in the fixture,
 * with a named label or icon for each value, so that the tests can find the results by name.
 * Entities may be marked before or after the place opens, and views come and go with the marker
 * and with the place itself.
 */
#include "menus/home/spawned_views.h"

#include "menus/items/item_entry_view.h"
#include "menus/navigation/navigation_world.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "net/clock/game_time_codec.h"
#include "ui/building/ui_tree.h"
#include "ui/entities/icon_views.h"
#include "ui/layout/reveal_clip.h"
#include "ui/numbers/countdown_badge.h"
#include "ui/numbers/reward_caption.h"

namespace game {
namespace {

class SpawnedViews : public testing::Test, protected NavigationWorld {
 protected:
  SpawnedViews() : NavigationWorld({"EntityViewSpawnerSystem"}) {
    SetText("items.entry_count", "x{0}");
    SetText("amount", "{0} pieces");
    SetText("locked", " (locked)");
  }

  static void BuildView(SpawnedView& view, GameObject& root) {
    root.AddComponent<EntityBehaviour>();
    view.CountCaption = root.AddComponent<NumberedEntryView>();
    view.CountCaption->CountText = Ui::Label(root, "Count");
    // The badge begins hidden and its label is its child, so the countdown stays out of sight
    // until an entry has an end time to show.
    view.Badge = Ui::Hidden(root, "Badge")->AddComponent<ValueBadge>();
    view.Badge->Text = Ui::Label(*view.Badge->GetGameObject(), "Left");

    view.QueryRow = root.AddComponent<QueryRowView>();
    view.QueryRow->Icon = Ui::Icon(root, "Currency");
    view.QueryRow->Amount = Ui::Label(root, "Sum")->GetGameObject()->AddComponent<AmountLabel>();

    // Stores the component in the view and binds a reference to it in one step.
    AmountCaption& caption = *(view.Amount = root.AddComponent<AmountCaption>());
    caption.AmountFormatKey = {"amount"};
    caption.SuffixKey = {"locked"};
    caption.ProgressCaptionText = Ui::Label(root, "Progress");
    caption.ProgressClip = Ui::Add<RectRevealClip>(root, "Bar");
    caption.AmountCaptionText = Ui::Label(root, "Amount");
    caption.Label = Ui::Label(root, "Item");
    caption.Icon = Ui::Icon(root, "Icon");
  }

  Ref<GameObject> OpenPlace() {
    return Spawn(Ui::Prefab<SpawnPlace>("Place", [](SpawnPlace& place, GameObject& root) {
                   Ui::OwnEntity(root);
                   place.Prefab = Ui::Prefab<SpawnedView>("View", &BuildView)->GetGameObject();
                   place.Parent = Ui::Column(root, "Views");
                 })->GetGameObject());
  }

  // An infinite end time stands for an entry that does not run out and so gets no badge.
  static constexpr float Never = std::numeric_limits<float>::infinity();
};

TEST_F(SpawnedViews, NewestViewIsFirstAndViewIsRemovedWithItsMarker) {
  IEntity& early = With(SpawnedEntryMarker(), Of<SpawnCountData>(Never, 1));
  const Ref<GameObject> place = OpenPlace();
  // This entry ends in two hours, so it alone shows a badge. Its own name replaces the "x{0}"
  // caption that the unnamed entry gets.
  IEntity& late = With(SpawnedEntryMarker(), Of<SpawnCountData>(GameTime::Now().Seconds + 7200, 1, "Harvest"));
  Frames(2);
  EXPECT_THAT(Texts("Count"), ElementsAre("Harvest", "x0"));
  EXPECT_EQ(AllShown("Badge").size(), 1u);

  late.RemoveComponentOf<SpawnedEntryMarker>();
  Frames(2);
  EXPECT_THAT(Texts("Count"), ElementsAre("x0"));

  // Closing the place takes the view component off the entity but leaves the marker, from which
  // the view is built again on reopening.
  place->SetActive(false);
  EXPECT_FALSE(early.HasComponentOf<SpawnedView>());
  place->SetActive(true);
  Frames(2);
  EXPECT_THAT(Texts("Count"), ElementsAre("x0"));
}

TEST_F(SpawnedViews, CaptionsShowTheDataOfTheirEntity) {
  OpenPlace();
  // The amount data refers to the item only by id; name and icon must be looked up on this entity.
  const EntityId crate = With(Of<ItemTextComponent>("Crate"), Of<ItemIconComponent>("crate")).Id();
  With(SpawnedEntryMarker(), Of<SpawnAmountData>(4, 2, crate));
  With(SpawnedEntryMarker(), Of<SpawnAmountData>(5, 3, crate), Of<SpawnProgressData>(3, 12),
       Of<SpawnQueryData>(70, "gems"));

  // The newer entry comes first, as new views are placed in front.
  EXPECT_THAT(Texts("Amount"), ElementsAre("5 pieces", "4 pieces (locked)"));
  EXPECT_EQ(TextOf("Item"), "Crate");
  EXPECT_EQ(Shown("Icon")->GetComponent<SpriteByKeyImage>()->Key, "crate");
  EXPECT_EQ(TextOf("Progress"), "3 / 12");
  EXPECT_EQ(TextOf("Sum"), "70");
  EXPECT_EQ(Shown("Currency")->GetComponent<SpriteByKeyImage>()->Key, "gems");
}

}  // namespace
}  // namespace game
