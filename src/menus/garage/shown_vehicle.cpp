/*
 * Builds what the menu's showroom displays: the assembled vehicle below the `VehicleModelRoot`,
 * and a single selected item below the `PreviewSlot` or as a picture in the `IconSlot`. Loaded
 * assets arrive as components on entities, and the handlers react to those components and to
 * selection, so a look may arrive before or after its item is selected. Both systems overwrite the
 * same `RendererRegistry`, so it describes the model that was built last. `PreviewSlot::ShownKey`
 * says which item model stands in the slot, and the showroom camera reads it to choose between
 * vehicle and item.
 */
#include "menus/garage/shown_vehicle.h"

#include "battle/vehicle/safe_physics.h"
#include "battle/world/objects/prefab_instance.h"
#include "content/assets/optional_asset.h"
#include "framework/system.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "fx/vehicle_model/part_effects.h"
#include "menus/garage/vehicle_preview.h"
#include "model/items/item_events.h"
#include "model/vehicle/shown_vehicle.h"
#include "platform/core/assets.h"
#include "platform/core/bundle_data.h"
#include "platform/graphics/shader.h"
#include "platform/graphics/sprite.h"
#include "platform/machine/files.h"
#include "services/math/game_layers.h"
#include "services/scene/scene_object_util.h"
#include "ui/looks/icon_slot.h"
#include "ui/menu/screen_state_manager.h"

namespace game {

// A null prefab or an asset that is not a `GameObject` makes the cast return null, so the answer
// is false. Part kinds other than hull and turret count as paint and need `VehiclePaint` on the
// prefab's own top object, not on a child.
bool CanBe(ShownPart part, const Ref<Object>& prefab) {
  const auto* object = dynamic_cast<const GameObject*>(prefab.Pointer());
  bool fits = false;
  if (object && part == ShownPart::Hull) {
    fits = object->GetComponent<HullParts>() && object->GetComponentInChildren<HullPartMarker>(true);
  } else if (object && part == ShownPart::Turret) {
    fits = !!object->GetComponentInChildren<TurretPartMarker>(true);
  } else if (object) {
    fits = !!object->GetComponent<VehiclePaint>();
  }
  if (!fits)
    Debug::LogWarning(FormatText("The prefab {0} cannot be the {1} of a vehicle", prefab ? prefab->Name() : "", part));
  return fits;
}

namespace {

struct RegistryNode : Node {
  Has<RendererRegistryHolder> Holder;
  // The search includes the holder's own object, which is where `BuildShowroom` puts the registry.
  RendererRegistry& Registry() const { return *Holder->GetComponentInChildren<RendererRegistry>(true); }
};

/// Moves the clone to the parent's origin and makes it a child.
void Seat(const Ref<GameObject>& clone, const Ref<Transform>& parent) {
  // The parent is set first because the local position is measured from it. The rotation is left
  // alone, so callers that need a neutral one reset it themselves.
  clone->GetTransform()->SetParent(parent);
  clone->GetTransform()->SetLocalPosition(Vector3::Zero);
}

/// Assembles the vehicle on the home screen from its loaded parts.
class VehicleModelSystem : public EntityLookup {
 public:
  // An entity matches once its prefab has been loaded, so a part that is still loading is absent
  // from `Parts`.
  struct PartNode : Node {
    Has<ShownPartComponent> Shown;
    Has<PrefabAssetComponent> Prefab;

    Ref<GameObject> Clone() const { return Object::Instantiate(AsGameObject(Prefab->Asset)); }
  };
  struct RootNode : Node {
    Has<VehicleModelRoot> Root;
  };
  struct SettingsNode : Node {
    Has<FadeSettings> Settings;
  };
  using Parts = All<NodeList<PartNode>>;

  // The parts and the root can appear in either order, so both arrivals start an attempt.
  // `Assemble` gives up quietly until everything is there.
  VehicleModelSystem() {
    On<&VehicleModelSystem::AssembleModel>();
    On<&VehicleModelSystem::AssembleModelAtRoot>();
  }

  void AssembleModel(ComponentAddedEvent&, PartNode&, Parts parts, All<RootNode> root, All<RegistryNode> registry,
                     All<SettingsNode> settings) {
    Assemble(parts, *root, *registry, *settings->Settings);
  }
  void AssembleModelAtRoot(ComponentAddedEvent&, RootNode& root, Parts parts, All<RegistryNode> registry,
                           All<SettingsNode> settings) {
    Assemble(parts, root, *registry, *settings->Settings);
  }

 private:
  /// Returns the newest part of this kind, because the replaced part may still exist, or finish loading later.
  static PartNode* Find(const Parts& parts, ShownPart part) {
    PartNode* found = nullptr;
    for (PartNode& node : parts) {
      // The comparison makes the order of the list irrelevant: of two hulls with the ids 12 and
      // 17, the one with 17 wins.
      if (node.Shown->Part == part && (!found || node.Entity->Id() > found->Entity->Id())) found = &node;
    }
    return found;
  }

  void Assemble(const Parts& parts, RootNode& rootNode, RegistryNode& registry, const FadeSettings& settings) {
    PartNode* hullItem = Find(parts, ShownPart::Hull);
    PartNode* turretItem = Find(parts, ShownPart::Turret);
    PartNode* hullPaint = Find(parts, ShownPart::HullPaint);
    PartNode* turretPaint = Find(parts, ShownPart::TurretPaint);
    // All four parts are checked before anything is destroyed, so a missing or unfit part leaves
    // the previous vehicle standing.
    for (PartNode* part : {hullItem, turretItem, hullPaint, turretPaint}) {
      if (!part) return;  // the part is still loading
      if (!CanBe(part->Shown->Part, part->Prefab->Asset)) return;
    }
    Ref<Transform> root = rootNode.Root->GetTransform();
    SceneObjectUtil::DestroyChildren(root);

    Ref<GameObject> hull = hullItem->Clone();
    Seat(hull, root);
    // The turntable turns the root, not the hull. Resetting the hull below it therefore keeps the
    // player's viewing angle when a part is replaced.
    hull->GetTransform()->SetLocalRotation(Quaternion::Identity);
    hullItem->Shown->Instance = hull;
    hull->GetComponentInChildren<AttachedPrefabFadeEffect>()->Init(settings);

    // The turret becomes a child of the hull, not of the mount, and copies the mount's local
    // values. These fit only if the mount's own parent is the hull or sits on it unshifted: a
    // mount at height 1 below a child at height 0.5 would put the turret at 1 instead of 1.5.
    Ref<Transform> mount = hull->GetComponent<HullParts>()->TurretMount;
    Ref<GameObject> turret = turretItem->Clone();
    turret->GetTransform()->SetParent(hull->GetTransform());
    turret->GetTransform()->SetLocalPosition(mount->LocalPosition());
    turret->GetTransform()->SetLocalRotation(mount->LocalRotation());
    turretItem->Shown->Instance = turret;

    // The paint clones also hang below the hull, so the next assembly destroys them together with
    // the old vehicle.
    Ref<GameObject> firstPaint = hullPaint->Clone(), secondPaint;
    Seat(firstPaint, hull->GetTransform());
    secondPaint = turretPaint->Clone();
    Seat(secondPaint, hull->GetTransform());

    // This must follow the attachment of all clones, because the showroom camera selects what it
    // draws by layer and a clone added later would keep its prefab's layer.
    PhysicsUtil::SetLayerRecursively(root->GetGameObject(), ObjectLayers::ShownVehicle);
    VehiclePreviewRenderer::ApplyPaint(hull, turret, firstPaint, secondPaint);
    turret->GetComponentInChildren<MaterialFadeEffect>()->Init(settings);
    turret->GetComponentInChildren<PairedPartSettings>()->ApplyToBoth();

    Ref<Renderer> turretRenderer = VehiclePartRenderers::FindInPartB(turret);
    turretRenderer->GetGameObject()->Tag = ModelTags::Turret;
    Ref<Renderer> hullRenderer = VehiclePartRenderers::FindInPartA(hull);
    hullRenderer->GetGameObject()->Tag = ModelTags::Hull;
    for (const Ref<Renderer>& renderer : {turretRenderer, hullRenderer}) {
      renderer->ReflectionProbeUsage = renderer->LightProbeUsage = 0;
    }
    // Replacing the whole list drops the renderers of the model shown before. The turret comes
    // first, then the hull.
    registry.Registry().Renderers = {turretRenderer, hullRenderer};
    ScheduleEventOfTypeOnNode<ModelReadySignal>(rootNode);
  }
};

/// To the selected item, when its model or picture was loaded after the selection.
struct ItemLookArrivedEvent : EcsEvent {};

/// Shows the selected item by itself, as a model or a picture.
class ItemPreviewSystem : public EntityLookup {
 public:
  struct SlotNode : Node {
    Has<PreviewSlot> Slot;
  };
  struct ItemNode : Node {
    Has<PreviewItemComponent> IsShown;
    Has<PrefabAssetComponent> Prefab;
  };
  // This matches by absence: a selected entity without `PreviewItemComponent` is seen on the
  // vehicle. A preview item whose model is still loading matches neither this node nor `ItemNode`,
  // so the old preview stays until the model arrives.
  struct VehiclePartNode : Node {
    Lacks<PreviewItemComponent> IsSeenOnTheVehicle;
  };
  struct IconNode : Node {
    Has<ItemIconPrefab> Picture;
  };
  // An item whose picture is still loading matches too. Its selection hides the old picture, and
  // `ShowIcon` runs later through `ItemLookArrivedEvent`.
  struct PlainNode : Node {
    Lacks<ItemIconPrefab> HasNoPicture;
  };
  struct IconSlotNode : Node {
    Has<ItemIconSlot> Place;
  };

  ItemPreviewSystem() {
    On<&ItemPreviewSystem::RequestLook>();
    On<&ItemPreviewSystem::Remember>();
    On<&ItemPreviewSystem::ShowLate>();
    On<&ItemPreviewSystem::ShowModel>();
    On<&ItemPreviewSystem::MakeRoomForVehicle>();
    On<&ItemPreviewSystem::ClearWhenEmpty>();
    On<&ItemPreviewSystem::ShowIcon>();
    On<&ItemPreviewSystem::HideIcon>();
    On<&ItemPreviewSystem::HideIconOfGone>();
  }

  void RequestLook(ComponentAddedEvent&, NodeWith<PreviewItemComponent>& item) {
    const auto& [model, icon] = std::tie(item.Its->Model, item.Its->Icon);
    // The requested component class is what `ItemNode` or `IconNode` waits for. An empty name
    // means that the item has no such look.
    if (!model.empty()) OptionalAsset::Request(*item.Entity, model, ClassOf<PrefabAssetComponent>());
    if (!icon.empty()) OptionalAsset::Request(*item.Entity, icon, ClassOf<ItemIconPrefab>());
  }

  // Selections of vehicle parts are remembered as well, so a late look of an earlier item is
  // ignored: after selecting 5 and then 8, a model arriving for 5 shows nothing.
  void Remember(ItemSelectedEvent&, Node& item) { chosen = item.Entity->Id(); }
  /// Shows the selected item if its model or picture was loaded after the selection.
  void ShowLate(ComponentAddedEvent&, AnyOf<ItemNode, IconNode> item) {
    if (item.Entity->Id() == chosen) ScheduleEventOfTypeOnNode<ItemLookArrivedEvent>(item);
  }

  void ShowModel(AnyOf<ItemSelectedEvent, ItemLookArrivedEvent>, ItemNode& item, All<SlotNode> preview,
                 All<RegistryNode> registry) {
    ScreenStateManager::Instance()->ReleaseOverlay();
    PreviewSlot& slot = *preview->Slot;
    // An item with both a model and a picture can get here twice, once for each arrival. The key
    // prevents a second build, but the signal is still sent.
    if (slot.ShownKey != item.Prefab->Key) {
      BuildPreviewModel(slot.GetTransform(), AsGameObject(item.Prefab->Asset), registry->Registry());
      slot.ShownKey = item.Prefab->Key;
    }
    SendPreviewSignal(*preview);
  }

  void MakeRoomForVehicle(ItemSelectedEvent&, VehiclePartNode&, All<SlotNode> preview) { Clear(*preview->Slot); }
  /// Clears the preview when its last item is removed. `items` still contains the removed item.
  void ClearWhenEmpty(ComponentRemovedEvent&, ItemNode&, All<NodeList<ItemNode>> items, All<SlotNode> preview) {
    // With two items, removing one gives a size of 2 and the preview stays; removing the last
    // gives 1 and clears it.
    if (items.size() <= 1) Clear(*preview->Slot);
  }

  void ShowIcon(AnyOf<ItemSelectedEvent, ItemLookArrivedEvent>, IconNode& item, All<IconSlotNode> place,
                All<SlotNode> preview) {
    const Ref<IconSource> icon = AsGameObject(item.Picture->Asset)->GetComponent<IconSource>();
    if (!icon) return Hide(*place);  // the asset that the server named is not an icon
    Ref<Texture> picture = icon->IconMaterial->MainTexture();
    Ref<Texture2D> texture = Cast<Texture2D>(*picture);
    Rect area(0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height()));
    place->Place->GetComponent<IconSlot>()->SetAndShow(Sprite::Create(texture, area, {0.5f, 0.5f}));
    SendPreviewSignal(*preview);
  }

  void HideIcon(ItemSelectedEvent&, PlainNode&, All<IconSlotNode> place) { Hide(*place); }
  void HideIconOfGone(ComponentRemovedEvent&, IconNode&, All<IconSlotNode> place) { Hide(*place); }

 private:
  static void Clear(PreviewSlot& slot) {
    SceneObjectUtil::DestroyChildren(slot.GetTransform());
    // The empty key makes the showroom camera draw the vehicle's layer again.
    slot.ShownKey.clear();
  }
  static void Hide(IconSlotNode& place) { place.Place->GetComponent<IconSlot>()->Hide(); }
  static void BuildPreviewModel(const Ref<Transform>& root, const Ref<GameObject>& prefab, RendererRegistry& registry) {
    SceneObjectUtil::DestroyChildren(root);
    Ref<GameObject> model = Object::Instantiate(prefab);
    Seat(model, root);
    model->GetTransform()->SetLocalRotation(Quaternion::Identity);
    PhysicsUtil::SetLayerRecursively(root->GetGameObject(), ObjectLayers::ShownItem);
    // Cleared before the search, so a model without the renderer path leaves the registry empty
    // instead of pointing at the destroyed model.
    registry.Renderers.clear();
    const bool hasPart =
        model->GetTransform()->Find(VehiclePartRenderers::Path) != nullptr;  // the server can name any prefab
    if (hasPart) registry.Renderers.push_back(VehiclePartRenderers::FindByPath(model));
  }
  void SendPreviewSignal(SlotNode& preview) { ScheduleEventOfTypeOnNode<PreviewReadyEvent>(preview); }

  EntityId chosen = 0;
};

}  // namespace

/// Makes the asset of a bundle's line such as `asset TracersIcon, GameObject, ItemIcon, menu/shell.png`.
static Ref<Object> MakeItemIcon(const AssetBundle::Source& source) {
  // The size of 1 by 1 is a placeholder that `LoadImage` replaces with the picture's own size,
  // which `ShowIcon` later reads for the sprite's area.
  const auto picture = New<Texture2D>(1, 1);
  const bool isInside = BundleData::IsIn(source.Argument);
  picture->LoadImage(isInside ? BundleData::Read(source.Argument) : File::ReadAllBytes(source.File));
  return GameObject::Prefab(source.AssetPath, [&](GameObject& icon) {
    const auto look = New<Material>(Shader::Find("UI/Common"));
    look->SetMainTexture(picture);
    icon.AddComponent<IconSource>()->IconMaterial = look;
  });
}
// Initialising this constant is what registers the maker; the comma operator discards the call's
// result and yields true.
static const bool hasMaker = (AssetBundle::RegisterMaker("ItemIcon", MakeItemIcon), true);

INSTALL("MenuSceneInstaller.Install", 500, VehicleModelSystem);
INSTALL("MenuSceneInstaller.Install", 500, ItemPreviewSystem);

}  // namespace game
