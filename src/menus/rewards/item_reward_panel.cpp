/*
 * Builds the panel that offers a reward, fills it from the reward's entity and lets the player
 * claim it. Attaching the panel to a reward starts the handlers: the ordinary ones show the plain
 * name and icon and enable the button, and late ones replace the caption when the reward has
 * pieces or a value. A claim disables the button, sends RewardTakenEvent and offers the button
 * again after a wait. The item may arrive after its reward, in which case the panel is attached a
 * second time. The systems also dim the menu behind popups and keep a badge with the number of
 * rewards.
 */
#include "menus/rewards/item_reward_panel.h"

#include "content/pictures/number_icons.h"
#include "content/pictures/sprite_by_key_image.h"
#include "framework/system.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_text_format.h"
#include "menus/items/upgradable_item.h"
#include "menus/rewards/reward_popups.h"
#include "menus/upgrades/upgrade_item_view.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/renderer.h"
#include "platform/ui/image.h"
#include "ui/animation/screen_badge.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/looks/flagged_frame.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/popups/popup_events.h"
#include "ui/tutorial/tutorial_overlay.h"
#include "ui/tutorial/tutorial_step_trigger.h"

namespace game {

REGISTER(RewardItemComponent);
REGISTER(RewardPiecesComponent);
REGISTER(RewardValueComponent);
REGISTER(RewardUpgradeComponent);
REGISTER(AlternateIconComponent);
REGISTER(RewardTakenEvent);
REGISTER(RewardShownEvent);

// BuildTile leaves both icon objects hidden, so an icon appears once its key is set here or in
// SetSecondaryIcon.
void GradedItemTileView::SetPrimaryIcon(std::string_view key) {
  PrimaryIcon->SetKey(key);
  PrimaryIconObject->SetActive(true);
}

void GradedItemTileView::SetSecondaryIcon(std::string_view key) {
  SecondaryIcon->SetKey(key);
  SecondaryIconObject->SetActive(true);
}

// `index` counts from 1, so index 1 takes PreviewMaterials[0]. The preview takes the place of the
// plain pictures, and the width is set on the LayoutElement that BuildTile adds.
void GradedItemTileView::ShowPreview(int index) {
  GetComponent<LayoutElement>()->SetPreferredWidth(300);
  PreviewObject->SetActive(true);
  PlainObject->SetActive(false);
  PreviewObject->GetComponent<Renderer>()->SetMaterial(At(PreviewMaterials, index - 1));
}

// The colours are applied for any grade, but the text and badge need an item of kind group A and a
// grade from 0 to 3. Grade 2 uses GradeKeys[2] and GradeBadges[1]; grade 0 has a text but no
// badge.
void GradedItemTileView::ShowGrade(const ItemViewModel& item) {
  const int grade = item.TierValue();
  const Color colour = GradeColors::ForGrade(grade);
  FrameGraphic->SetColor(colour);
  AccentGraphic->SetColor(colour);
  GradeLabel->SetColor({colour.R, colour.G, colour.B, 0.3f});
  if (!item.IsKindGroupA()) return UiExt::SetActive(*GradeLabel, false);
  if (grade < 0 || grade > 3) return;
  GradeLabel->SetContent(FormatText("[{0}]", At(GradeKeys, grade).Text()));
  if (grade > 0) At(GradeBadges, grade - 1)->SetActive(true);
}

namespace {

constexpr float PanelWidth = 368;
// BuildPanel names the button with this constant and SetOffered finds it by the same name, so the
// two must agree.
constexpr std::string_view TakeButton = "Take";

// Grade 2 gives an object "Badge2" with the icon key "level2". It starts hidden, and ShowGrade
// activates it.
Ref<GameObject> AddGradeBadge(GameObject& tile, int grade) {
  const Ref<SpriteByKeyImage> badge =
      WidgetTree::Sign(tile, FormatText("Badge{0}", grade), FormatText("level{0}", grade), UiSurface::Main);
  Ui::Place(*badge->GetGameObject(), {1, 1}, {-24, -24}, {32, 32});
  badge->GetGameObject()->SetActive(false);
  return badge->GetGameObject();
}

void BuildTile(GradedItemTileView& tile) {
  GameObject& object = *tile.GetGameObject();
  object.AddComponent<LayoutElement>();
  tile.FrameGraphic = object.AddComponent<Image>();
  // Lies over the frame image and is 4 units smaller, so the frame's colour remains visible as a
  // border.
  const Ref<Image> inside = Ui::Picture(object, "Inside");
  inside->SetColor(UiSurface::Raised);
  inside->GetRectTransform()->SetSizeDelta({-4, -4});
  tile.AccentGraphic = Ui::Picture(object, "Accent");
  tile.AccentGraphic->GetRectTransform()->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Bottom, 0, 4);
  // Default colour of items without a grade.
  for (const auto& part : {tile.FrameGraphic, tile.AccentGraphic}) part->SetColor(UiSurface::Line);
  GameObject& pictures = Ui::Area(object, "Pictures", {0, 0.2f}, {1, 0.9f});
  tile.PlainObject = Ref(&pictures);
  tile.PrimaryIcon = Ui::Icon(pictures, "Icon");
  tile.SecondaryIcon = Ui::Icon(pictures, "OtherIcon");
  (tile.PrimaryIconObject = tile.PrimaryIcon->GetGameObject())->SetActive(false);
  (tile.SecondaryIconObject = tile.SecondaryIcon->GetGameObject())->SetActive(false);
  tile.GradeLabel = Ui::Label(object, "Grade");
  tile.GradeLabel->SetAlignment(TextAnchor::LowerLeft);
  tile.GradeLabel->GetRectTransform()->SetOffsetMin({Gap::Inside, Gap::Small});
  // Adds four keys but three badges, because grade 0 has none. ShowGrade depends on this when it
  // reads the badge at `grade - 1`.
  for (int grade = 0; grade <= 3; ++grade) {
    tile.GradeKeys.push_back({FormatText("rewardGrade{0}", grade)});
    if (grade > 0) tile.GradeBadges.push_back(AddGradeBadge(object, grade));
  }
  tile.PreviewObject = Ui::Hidden(object, "Preview", [](GameObject& preview) {
    preview.AddComponent<MeshFilter>();
    preview.AddComponent<MeshRenderer>();
  });
}

void BuildPanel(ItemRewardPanel& panel, GameObject& object) {
  object.AddComponent<EntityBehaviour>();
  BoxLayout::Stack(object);
  BoxLayout::KeepWidth(object, PanelWidth);
  UiSurface::Page(object);
  panel.Caption = Ui::Heading(object, "Caption");
  // Holds the tile. ShowUpgrade hides this object and shows `Upgrade` in its place; both are kept
  // at a height of 160, so the swap does not change the panel's height.
  panel.Hidden = Ui::Child(object, "Item");
  BoxLayout::KeepHeight(*panel.Hidden, 160);
  panel.Tile = Ui::Add<GradedItemTileView>(*panel.Hidden, "Tile", &BuildTile);
  panel.Upgrade =
      Object::Instantiate(UpgradeItemView::Prefab(), object.GetTransform())->GetComponent<UpgradeItemView>();
  BoxLayout::KeepHeight(*panel.Upgrade->GetGameObject(), 160);
  UiExt::SetActive(panel.Upgrade, false);
  panel.SingleFormat = {"rewardSingle"};
  panel.SeveralFormat = {"rewardSeveral"};
  panel.ValueFormat = {"rewardValue"};
  // The event reaches the entity that the panel is attached to, which is how NotifyLinked knows
  // the claimed reward.
  Ui::MakeMain(EntityEvents::AddButton<ItemRewardPanelNotifyLinkedEvent>(object, TakeButton, "navClaim"));
}

/// To a reward, some time after the player has claimed it. The player can claim again, because the server may not
/// answer.
struct RewardWaitEndedEvent : EcsEvent {};

/// Fills the panel of a reward, and dims the menu while popups are open.
class ItemRewardPanelSystem : public EntityLookup {
 public:
  struct PanelNode : Node {
    Has<ItemRewardPanel> Panel;
    Has<RewardItemComponent> Reward;

    // Null while no entity with this id is found. The handlers check for that, and FillWithArrived
    // starts them again when the item arrives.
    IEntity* Item() const { return EntityLooks::Find(Reward->Item); }
  };
  struct PiecesNode : PanelNode {
    Has<RewardPiecesComponent> Brought;

    std::int32_t Count() const { return static_cast<std::int32_t>(Brought->Pieces.size()); }
  };
  struct ValueNode : PanelNode {
    Has<RewardValueComponent> Worth;
  };
  // Builds on PiecesNode, so ShowUpgrade does not run for a reward that lacks a
  // RewardPiecesComponent.
  struct UpgradeNode : PiecesNode {
    Has<RewardUpgradeComponent> Module;
  };
  // Matches once the item has both its name and its icon, since the panel shows both.
  struct ItemNode : Node {
    Has<ItemTextComponent> Name;
    Has<ItemIconComponent> Icon;
  };
  using PopupNode = NodeWith<PopupOpenMarker>;
  using Menu = All<NodeWith<ScreenStateManager>>;

  ItemRewardPanelSystem() {
    On<&ItemRewardPanelSystem::AddCaption>();
    On<&ItemRewardPanelSystem::NotifyLinked>();
    On<&ItemRewardPanelSystem::OfferAgain>();
    OnLate<&ItemRewardPanelSystem::FillWithArrived>();
    On<&ItemRewardPanelSystem::NotifyPairAndShowIcon>();
    // This handler and CaptionWithValue are late because NotifyPairAndShowIcon writes the plain
    // name into the same Caption. If they ran before it, their text would be overwritten.
    OnLate<&ItemRewardPanelSystem::CaptionWithCount>();
    OnLate<&ItemRewardPanelSystem::CaptionWithValue>();
    On<&ItemRewardPanelSystem::ShowUpgrade>();
    On<&ItemRewardPanelSystem::ActivateTutorialStep>();
    On<&ItemRewardPanelSystem::OverlayOn>();
    On<&ItemRewardPanelSystem::OverlayOff>();
    On<&ItemRewardPanelSystem::FlagOn>();
    On<&ItemRewardPanelSystem::FlagOff>();
  }

  void AddCaption(ComponentAddedEvent&, PanelNode& reward) {
    if (const IEntity* item = reward.Item()) CaptionTextComponent::Set(*reward.Entity, EntityLooks::NameOf(*item));
  }

  /// Attaches the panel to its reward again when the item arrives after the reward.
  void FillWithArrived(ComponentAddedEvent&, ItemNode& item, Each<All<PanelNode>> reward) {
    // The handler runs for each panel that is attached to a reward, so panels for other items are
    // skipped here.
    if (reward->Reward->Item != item.Entity->Id()) return;
    // Taken before DetachEntity, because detaching ends the node that `reward` stands for. The new
    // attachment raises the ComponentAddedEvent handlers again, and Item() now finds the item.
    const std::shared_ptr<IEntity> entity = reward->Entity->Share();
    const auto view = reward->Panel->GetComponent<EntityBehaviour>();
    view->DetachEntity();
    view->AttachEntity(*entity);
  }

  void NotifyLinked(ItemRewardPanelNotifyLinkedEvent&, PanelNode& reward) {
    IEntity* item = reward.Item();
    // Returns before the button is disabled, so a claim without a known item leaves the button
    // usable.
    if (!item) return;
    SetOffered(reward, false);  // disabled until the server has answered, or until the wait ends
    NewEventOfType<RewardWaitEndedEvent>().AttachNode(reward).ScheduleDelayed(AnswerWait::Ordinary);
    NewEventOfType<RewardTakenEvent>().AttachNode(reward).Attach(*item).Schedule();
  }

  void OfferAgain(RewardWaitEndedEvent&, PanelNode& reward) { SetOffered(reward, true); }

  // Gives the panel its basic content, which is enough for a reward without pieces or a value.
  // Without the item nothing is sent or shown, so RewardShownEvent waits for the item as well.
  void NotifyPairAndShowIcon(ComponentAddedEvent&, PanelNode& reward) {
    IEntity* item = reward.Item();
    if (!item) return;
    NewEventOfType<RewardShownEvent>().Attach(*item).AttachNode(reward).Schedule();
    reward.Panel->Caption->SetContent(EntityLooks::NameOf(*item));
    ShowRewardIcon(*reward.Panel->Tile, *item);
    // A panel that is attached again may still have its button disabled from an earlier claim.
    SetOffered(reward, true);
  }

  void CaptionWithCount(ComponentAddedEvent&, PiecesNode& reward) {
    // Counts of 0 and 1 use the single format, 2 and more the other one. Both formats receive the
    // name and the count.
    const LocalizedKey& format = reward.Count() >= 2 ? reward.Panel->SeveralFormat : reward.Panel->SingleFormat;
    if (const IEntity* item = reward.Item())
      ShowCaption(reward, FormatText(format.Text(), EntityLooks::NameOf(*item), reward.Count()));
  }

  void CaptionWithValue(ComponentAddedEvent&, ValueNode& reward) {
    const IEntity* item = reward.Item();
    if (!item) return;
    // An item named "A" with a `First` of "B" becomes "A (B)". This combined name then goes into
    // ValueFormat together with `Count`.
    const std::string name =
        FormatText("{0} ({1})", EntityLooks::NameOf(*item),
                   item->HasComponentOf<VariantMarker>() ? reward.Worth->Second : reward.Worth->First);
    ShowCaption(reward, FormatText(reward.Panel->ValueFormat.Text(), name, reward.Worth->Count));
  }

  void ShowUpgrade(ComponentAddedEvent&, UpgradeNode& reward) {
    const IEntity* item = reward.Item();
    if (!item) return;
    ItemRewardPanel& panel = *reward.Panel;
    const RewardUpgradeComponent& module = *reward.Module;
    panel.Hidden->SetActive(false);
    UiExt::SetActive(panel.Upgrade, true);
    // The level view needs both a collected count and an upgradable model. Otherwise the upgrade
    // view shows just the item's icon and name.
    if (module.Collected && IsModule(reward.Reward->Item)) {
      panel.Upgrade->Show(reward.Reward->Item, UpgradeItemView::OwnLevel, true, true);
    } else {
      panel.Upgrade->ShowPreview(EntityLooks::IconOf(*item), EntityLooks::NameOf(*item));
    }
    // `Collected` is treated as a total that already includes this reward. With 12 collected and 5
    // pieces in the reward, PiecesBefore is 7 and PiecesNow is 12.
    panel.PiecesNow = module.Collected.value_or(0);
    panel.PiecesBefore = panel.PiecesNow - reward.Count();
    panel.PiecesForNextLevel = module.Collected ? Needed(module) : 0;
    panel.Count = reward.Count();
  }

  void ActivateTutorialStep(ComponentAddedEvent&, PanelNode& reward) {
    // `Step` and `Flag` are optional, and BuildPanel assigns neither, so the handlers that use
    // them test for null.
    if (reward.Panel->Step) reward.Panel->Step->Activate();
  }

  void FlagOn(ComponentAddedEvent&, PanelNode& reward) {
    if (reward.Panel->Flag) reward.Panel->Flag->SetFlagOn();
  }
  void FlagOff(ComponentRemovedEvent&, PanelNode& reward) {
    if (reward.Panel->Flag) reward.Panel->Flag->SetFlagOff();
  }

  void OverlayOn(ComponentAddedEvent&, PopupNode&, Menu menu) {
    // Each popup adds one to both counters and OverlayOff takes one from both. After two popups
    // have opened and one has closed, each counter is one higher than before. A change to one
    // handler needs its counterpart in the other.
    ++menu->Its->OverlayCountA;
    ++menu->Its->OverlayCountB;
    menu->Its->SetOverlayShown(true);
    DimTutorial(true);
  }

  void OverlayOff(ComponentRemovedEvent&, PopupNode&, Menu menu) {
    if (!ScreenStateManager::Instance()) return;  // the popup closes with the whole menu
    --menu->Its->OverlayCountA;
    --menu->Its->OverlayCountB;
    menu->Its->ReleaseOverlay();
    DimTutorial(false);
  }

  // Static, because the static helpers ShowCaption and IsModule use it without an instance of the
  // system.
  static inline Injected<ItemModelProvider> ItemModels;

 private:
  // Looks the button up by name from the panel's root, so a panel used with this system needs a
  // child of that name with a Button on it.
  static void SetOffered(PanelNode& reward, bool value) {
    reward.Panel->GetTransform()->Find(TakeButton)->GetComponent<Button>()->SetInteractable(value);
  }

  // The item's own icon comes first, and the alternate one is used if that key is empty. If both
  // are empty, the two icon objects stay hidden as BuildTile left them.
  static void ShowRewardIcon(GradedItemTileView& tile, const IEntity& item) {
    const auto* alternate = item.TryGetComponentOf<AlternateIconComponent>();
    if (const std::string key = EntityLooks::IconOf(item); !key.empty()) {
      tile.SetPrimaryIcon(key);
    } else if (alternate && !alternate->Key.empty()) {
      tile.SetSecondaryIcon(alternate->Key);
    }
  }

  // Colours the tile as well as setting the text. A reward with neither pieces nor a value does
  // not get here, so its tile keeps the line colour from BuildTile.
  static void ShowCaption(PanelNode& reward, std::string_view text) {
    reward.Panel->Caption->SetContent(text);
    reward.Panel->Tile->ShowGrade(ItemModels->At(reward.Reward->Item));
  }

  // The type of the item's view model decides this, not a component on the item. For another type
  // the cast gives null, so the result is false.
  static bool IsModule(EntityId item) {
    return std::dynamic_pointer_cast<UpgradableItemViewModel>(ItemModels->GetOrCreate(item)) != nullptr;
  }
  // Without a level the first threshold applies. With thresholds {10, 20, 40}, level 2 gives 40,
  // while level 3 or a negative level is outside the list and gives 0.
  static std::int32_t Needed(const RewardUpgradeComponent& module) {
    if (!module.Level) return module.NeededAtFirst;
    const std::int32_t level = *module.Level;
    return level >= 0 && level < std::ssize(module.NeededByLevel) ? module.NeededByLevel[level] : 0;
  }

  // The tutorial overlay may not exist, and then there is nothing to dim.
  static void DimTutorial(bool isDimmed) {
    if (auto tutorial = TutorialOverlay::Instance()) tutorial->SetDimmed(isDimmed);
  }
};
INSTALL("PopupFeatureInstaller.Install", 7, ItemRewardPanelSystem);

/// Counts the rewards that wait for the player.
class RewardBadgeSystem : public EntityLookup {
 public:
  using RewardNode = NodeWith<RewardItemComponent>;
  using BadgeNode = NodeWith<ScreenBadge>;
  using Badge = All<BadgeNode>;

  RewardBadgeSystem() {
    On<&RewardBadgeSystem::CountAll>();
    On<&RewardBadgeSystem::IncrementBadge>();
    On<&RewardBadgeSystem::DecrementBadge>();
  }

  // Sets the count outright, because rewards may have arrived before the badge did. With three
  // rewards present the badge starts at 3, and IncrementBadge makes it 4 for the next one.
  void CountAll(ComponentAddedEvent&, BadgeNode& screen, All<NodeList<RewardNode>> rewards) {
    screen.Its->BadgeCount = static_cast<std::int32_t>(rewards.size());
    rewards.empty() ? screen.Its->Hide() : screen.Its->Show();
  }
  void IncrementBadge(ComponentAddedEvent&, RewardNode&, Badge screen) {
    // The count is raised before Show() is called, so the badge already holds the new number when
    // it appears.
    ++screen->Its->BadgeCount;
    screen->Its->Show();
  }
  void DecrementBadge(ComponentRemovedEvent&, RewardNode&, Badge screen) {
    --screen->Its->BadgeCount;
    screen->Its->Hide();
  }
};
INSTALL("PopupFeatureInstaller.Install", 14, RewardBadgeSystem);

}  // namespace

Ref<GameObject> ItemRewardPanelPrefab() {
  return Ui::Prefab<ItemRewardPanel>("ItemRewardPanel", &BuildPanel)->GetGameObject();
}

}  // namespace game
