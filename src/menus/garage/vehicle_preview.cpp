/*
 * Draws a vehicle from four named assets into a texture, and separately keeps entities for the
 * models of mounted and highlighted items. A PreviewRequest makes the renderer write the names to
 * a prefab and place a copy of it in the studio. The parts of the copy then request their assets,
 * and the last one to arrive lets the vehicle be assembled: the hull first, because the turret's
 * place and both paints depend on it. The second half works without the studio; it links an item
 * to a part entity, and replaces or deletes that entity as mounting and highlighting change.
 */
#include "menus/garage/vehicle_preview.h"

#include <algorithm>

#include "battle/world/objects/prefab_instance.h"
#include "content/assets/asset_request.h"
#include "content/assets/optional_asset.h"
#include "framework/system.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "menus/garage/shown_vehicle.h"
#include "model/items/item_components.h"
#include "model/user/current_user.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/light.h"
#include "platform/graphics/render_texture.h"
#include "services/math/game_layers.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/ui_tree.h"

namespace game {

// The number of the part is the index into the array, so the array has to keep the order of the
// ShownPart enumerators. Build relies on the same order.
const std::string& PreviewPartsHolder::NameOf(ShownPart part) const {
  const std::string* names[] = {&PartA, &PartB, &PaintA, &PaintB};
  return *At(names, static_cast<int>(part));
}

// Camera is null until this has run. Show therefore activates the camera's object before it
// applies a view or sets the texture.
void PreviewCamera::Awake() {
  Camera = GetComponent<platform::Camera>();
  Camera->SetEnabled(true);
}
void PreviewCamera::ApplyView(const Vector3& position, const Vector3& rotation, float fieldOfView) {
  GetTransform()->SetLocalPosition(position);
  GetTransform()->SetLocalEulerAngles(rotation);
  Camera->FieldOfView = fieldOfView;
}
void PreviewCamera::SetTargetTexture(const Ref<RenderTexture>& texture) { Camera->TargetTexture = texture; }

void VehiclePreviewRenderer::Awake() {
  PreviewLight = GetComponentInChildren<Light>(true);
  PreviewLight->GetTransform()->SetLocalPosition({14.1f, -4.98f, 2.73f});
  PreviewLight->Range = 150;
  PreviewLight->Intensity = 2.5f;
  PreviewLight->Color = {0.957f, 0.616f, 0.106f, 1};
  PreviewLight->GetGameObject()->SetActive(false);
}

// Hide comes first, so that the former vehicle is gone before the new copy is placed. It also
// switches the light off, which is why the light is switched on after it.
void VehiclePreviewRenderer::Show(const PreviewRequest& request) {
  Hide();
  PreviewLight->GetGameObject()->SetActive(true);
  PreviewCameraRef->GetGameObject()->SetActive(true);
  auto parts = PreviewPrefab->GetComponent<PreviewPartsHolder>();
  // The names go into the prefab before it is copied, so the copy carries them from the start and
  // SpawnPart can read them as soon as the parts have their entities.
  parts->PartA = request.PartA;
  parts->PartB = request.PartB;
  parts->PaintA = request.PaintA;
  parts->PaintB = request.PaintB;
  // The prefab is inactive, and so is its copy until this call.
  Instantiate(PreviewPrefab, PreviewRoot)->SetActive(true);
  request.UseViewA ? PreviewCameraRef->ApplyViewA() : PreviewCameraRef->ApplyViewB();
  PreviewCameraRef->SetTargetTexture(request.Texture);
  // The former texture is released after the camera has been given the new one, so the camera
  // never points to a released texture. The comparison keeps a texture that is passed a second
  // time.
  if (auto earlier = std::exchange(texture, request.Texture); earlier && earlier != texture) earlier->Release();
}

// Leaves the texture alone: it stays allocated until a later Show replaces it.
void VehiclePreviewRenderer::Hide() {
  PreviewLight->GetGameObject()->SetActive(false);
  SceneObjectUtil::DestroyChildren(PreviewRoot);
}

// Expects the hull and the turret, then the paint of each. The paint objects are dereferenced at
// once, so both must exist.
void VehiclePreviewRenderer::ApplyPaint(const Ref<GameObject>& partA, const Ref<GameObject>& partB,
                                        const Ref<GameObject>& paintA, const Ref<GameObject>& paintB) {
  VehiclePaintUtil::ApplyPaintToParts(VehiclePartRenderers::FindInPartA(partA),
                                      VehiclePartRenderers::FindInPartB(partB), paintA->GetComponent<VehiclePaint>(),
                                      paintB->GetComponent<VehiclePaint>());
}

// Does nothing for an object without a PreviewLayer. Call it after the models have been attached,
// because children that are added later keep their own layer.
void VehiclePreviewRenderer::SetLayerFromComponent(const Ref<GameObject>& object) {
  if (auto wanted = object->GetComponent<PreviewLayer>()) SetLayerRecursively(object, wanted->Layer);
}
void VehiclePreviewRenderer::SetLayerRecursively(const Ref<GameObject>& object, int layer) {
  if (!object) return;
  object->Layer = layer;
  for (auto& child : object->GetTransform()->Children()) SetLayerRecursively(child->GetGameObject(), layer);
}

namespace {

constexpr int StudioLayer = ObjectLayers::Studio;

// A type of its own keeps these assets apart from the PrefabAssetComponent that MountedPartSystem
// requests for its parts.
struct PreviewAssetComponent : LoadedPrefabComponent {};
REGISTER(PreviewAssetComponent);

/// Answers requests for pictures of vehicles.
class VehiclePreviewSystem : public EntityLookup {
 public:
  static constexpr int PictureSize = 1024, DepthBits = 24;
  using StudioNode = NodeWith<VehiclePreviewRenderer>;
  struct LoadedNode : NodeWith<PreviewPart> {
    Has<PreviewAssetComponent> Prefab;
    // Resets the position but not the rotation, so Build sets the rotation of the hull and the
    // turret itself.
    Ref<GameObject> Clone(const Ref<Transform>& parent) const {
      Ref<GameObject> clone = Object::Instantiate(AsGameObject(Prefab->Asset), parent);
      clone->GetTransform()->SetLocalPosition(Vector3::Zero);
      return clone;
    }
  };

  VehiclePreviewSystem() {
    On<&VehiclePreviewSystem::TakePicture>();
    On<&VehiclePreviewSystem::Hide>();
    On<&VehiclePreviewSystem::SpawnPart>();
    On<&VehiclePreviewSystem::Build>();
  }

  // The sender has the texture as soon as the event is handled, even if the models are still
  // loading. The vehicle appears in it after Build.
  void TakePicture(PreviewRequest& request, Node&, All<StudioNode> studio) {
    request.Texture = New<RenderTexture>(PictureSize, PictureSize, DepthBits);
    studio->Its->Show(request);
  }
  void Hide(ComponentRemovedEvent&, NodeWith<PreviewPicture>&, All<StudioNode> studio) {
    // PreviewLight is unset until the renderer's Awake has run, and Hide dereferences it without a
    // check.
    if (studio->Its->PreviewLight) studio->Its->Hide();
  }

  // Runs once a part of the new copy has its entity. The part's role selects the asset name from
  // the holder above it, so a part must stay below a PreviewPartsHolder.
  void SpawnPart(ComponentAddedEvent&, NodeWith<PreviewPart>& part) {
    SceneObjectUtil::DestroyChildren(part.Its->GetTransform());
    OptionalAsset::Request(*part.Entity, part.Its->GetComponentInParent<PreviewPartsHolder>()->NameOf(part.Its->Role),
                           ClassOf<PreviewAssetComponent>());
    part.Entity->AddComponentIfAbsent<ItemSeenComponent>();
  }

  // Runs for each part that finishes loading, in whatever order they arrive. With the hull, the
  // turret and one paint loaded, a slot of the array is still null and nothing happens; the fourth
  // part fills it and the vehicle is built.
  void Build(ComponentAddedEvent&, LoadedNode& last, All<NodeList<LoadedNode>> loaded) {
    std::array<LoadedNode*, 4> parts{};
    for (LoadedNode& part : loaded) {
      // Parts of another copy can be loaded at the same time. Those with the same parent belong to
      // the same vehicle.
      if (part.Its->GetTransform()->Parent() == last.Its->GetTransform()->Parent())
        At(parts, static_cast<int>(part.Its->Role)) = &part;
    }
    for (LoadedNode* part : parts) {
      // One asset that does not fit its role stops the whole vehicle, so no half-built one is
      // shown.
      if (!part || !CanBe(part->Its->Role, part->Prefab->Asset)) return;
    }
    auto [hullPart, turretPart, hullPaint, turretPaint] = parts;

    Ref<GameObject> hull = hullPart->Clone(hullPart->Its->GetTransform());
    hull->GetTransform()->SetLocalRotation(Quaternion::Identity);
    Ref<Transform> mount = hull->GetComponent<HullParts>()->TurretMount;
    Ref<GameObject> turret = turretPart->Clone(turretPart->Its->GetTransform());
    // The turret hangs below its own part, not below the hull, so it takes over the local pose of
    // the mount. This fits because the hull was placed at zero without rotation.
    turret->GetTransform()->SetLocalPosition(mount->LocalPosition());
    turret->GetTransform()->SetLocalRotation(mount->LocalRotation());
    // Both paints become children of the hull. They are destroyed with it and receive its layer
    // below.
    Ref<GameObject> firstPaint = hullPaint->Clone(hull->GetTransform());
    VehiclePreviewRenderer::ApplyPaint(hull, turret, firstPaint, turretPaint->Clone(hull->GetTransform()));
    for (LoadedNode* part : {hullPart, turretPart})
      VehiclePreviewRenderer::SetLayerFromComponent(part->Its->GetGameObject());
  }
};
INSTALL("MenuScreensInstaller.Install", 500, VehiclePreviewSystem);

/// On a mounted or highlighted item: the entity of the item's model on the home screen's vehicle.
struct ShownPartLink : PlainComponent {
  // Sharing keeps the object readable after the entity is deleted, so IsAlive has to be checked
  // before its components are used.
  std::shared_ptr<IEntity> Part;
};

/// Loads the models of the player's mounted items. A highlighted item replaces the mounted item of its kind.
class MountedPartSystem : public EntityLookup {
 public:
  struct MountedNode : Node {
    Has<FlaggedMarker> Mounted;
    Has<ItemLinkComponent> Link;
    Has<ItemHolder> Holder;
  };

  using LookedAtNode = NodeWith<HighlightMarker>;

  MountedPartSystem() {
    On<&MountedPartSystem::SpawnPart>();
    On<&MountedPartSystem::SpawnLateParts>();
    On<&MountedPartSystem::DeletePart>();
    On<&MountedPartSystem::TryOn>();
    On<&MountedPartSystem::TakeOff>();
  }

  // If the market entity is not there yet, the item is skipped here and SpawnLateParts handles it
  // when the prefab name arrives.
  void SpawnPart(ComponentAddedEvent&, MountedNode& item) {
    if (HasEntity(item.Link->MarketId)) Spawn(item);
  }
  void SpawnLateParts(ComponentAddedEvent&, NodeWith<PartPrefabComponent>& market, All<NodeList<MountedNode>> items) {
    // Items that already have a link are left out, so that a model is not loaded twice.
    for (MountedNode& item : items) {
      if (item.Link->MarketId == market.Entity->Id() && !item.Entity->HasComponentOf<ShownPartLink>()) Spawn(item);
    }
  }
  void DeletePart(ComponentRemovedEvent&, MountedNode& item) { Delete(*item.Entity); }

  // A mounted item has its model already, so highlighting it changes nothing.
  void TryOn(ComponentAddedEvent&, LookedAtNode& item) {
    const IEntity* market = MarketOf(*item.Entity);
    if (!item.Entity->HasComponentOf<FlaggedMarker>() && market && IsPart(*market)) Spawn(*item.Entity, *market);
  }
  /// Removes the model of an item that is no longer highlighted. The mounted item appears again, unless another item of
  /// that kind is highlighted already.
  void TakeOff(ComponentRemovedEvent&, LookedAtNode& item, All<NodeList<MountedNode>> mounted,
               All<NodeList<LookedAtNode>> lookedAt) {
    // The role has to be read before Delete, because it is found through the link that Delete
    // removes.
    const auto role = ShownAs(*item.Entity);
    if (!role || item.Entity->HasComponentOf<FlaggedMarker>()) return;
    Delete(*item.Entity);
    for (LookedAtNode& other : lookedAt) {
      // If the highlight moves from one hull to another whose part exists already, the mounted
      // hull must not be spawned over it. A highlighted turret does not prevent that, because its
      // role differs.
      if (other.Entity != item.Entity && !other.Entity->HasComponentOf<FlaggedMarker>() &&
          ShownAs(*other.Entity) == role)
        return;
    }
    for (MountedNode& other : mounted) {
      if (ShownAs(*other.Entity) == role && HasEntity(other.Link->MarketId)) Spawn(other);
    }
  }

 private:
  // An item without a link counts as its own market item. The result is null if the link leads to
  // an entity that does not exist.
  static const IEntity* MarketOf(const IEntity& item) {
    const auto* link = item.TryGetComponentOf<ItemLinkComponent>();
    if (!link) return &item;
    return HasEntity(link->MarketId) ? &GetEntityById(link->MarketId) : nullptr;
  }

  static std::optional<ShownPart> ShownAs(const IEntity& item) {
    const auto* link = item.TryGetComponentOf<ShownPartLink>();
    if (!link || !link->Part->IsAlive()) return std::nullopt;
    return link->Part->GetComponentOf<ShownPartComponent>().Part;
  }

  // Skips items of other users. While there is no current user, the owner is not checked. The
  // market entity must exist, which the callers make sure of.
  void Spawn(MountedNode& item) {
    const auto user = CurrentUser::Entity();
    if (!user || item.Holder->UserId == user->Id()) Spawn(*item.Entity, GetEntityById(item.Link->MarketId));
  }
  void Spawn(IEntity& item, const IEntity& market) {
    auto* prefab = market.TryGetComponentOf<PartPrefabComponent>();
    // Returning before Delete leaves an earlier model in place when there is no prefab to replace
    // it.
    if (!prefab) return;
    Delete(item);
    IEntity& part = CreateEntity("Shown part");
    part.AddComponentOf<ShownPartComponent>([&](auto& shown) { shown.Part = RoleOf(market); });
    item.AddComponentOf<ShownPartLink>().Part = part.Share();
    OptionalAsset::Request(part, prefab->Name, ClassOf<PrefabAssetComponent>());
  }
  void Delete(IEntity& item) {
    // Holds on to the link, because the part is still needed after the component has been removed
    // from the item.
    auto link = item.HasComponentOf<ShownPartLink>() ? item.ShareComponentOf<ShownPartLink>() : nullptr;
    if (!link) return;
    item.RemoveComponentOf<ShownPartLink>();
    if (link->Part->IsAlive()) DeleteEntity(*link->Part);
  }

  static bool IsPart(const IEntity& market) {
    return market.HasComponentOf<CategoryMarker0>() || market.HasComponentOf<CategoryMarker1>() ||
           market.HasComponentOf<CategoryMarker3>();
  }
  // Whatever is neither hull nor turret counts as a paint, and LinkRouteBComponent then decides
  // for which of the two.
  static ShownPart RoleOf(const IEntity& market) {
    if (market.HasComponentOf<CategoryMarker1>()) return ShownPart::Hull;
    if (market.HasComponentOf<CategoryMarker0>()) return ShownPart::Turret;
    return market.HasComponentOf<LinkRouteBComponent>() ? ShownPart::HullPaint : ShownPart::TurretPaint;
  }
};
INSTALL("MenuScreensInstaller.Install", 500, MountedPartSystem);

Ref<GameObject> PreviewPrefab() {
  return GameObject::Prefab("PreviewedVehicle", [](GameObject& vehicle) {
    vehicle.SetActive(false);
    vehicle.AddComponent<PreviewPartsHolder>();
    for (ShownPart role : {ShownPart::Hull, ShownPart::Turret, ShownPart::HullPaint, ShownPart::TurretPaint}) {
      vehicle.Child(ToText(role), [&](GameObject& part) {
        Ui::OwnEntity(part);
        part.AddComponent<PreviewPart>()->Role = role;
        part.AddComponent<PreviewLayer>()->Layer = StudioLayer;
      });
    }
  });
}

}  // namespace

void BuildVehiclePreviewStudio(GameObject& object) {
  Ui::OwnEntity(object);
  auto studio = object.AddComponent<VehiclePreviewRenderer>();
  studio->PreviewPrefab = PreviewPrefab();
  studio->PreviewRoot = object.Child("Root")->GetTransform();
  studio->PreviewRoot->SetLocalScale(Vector3::One * 0.8f);  // so that the longest hull fits into the closer view
  object.Child("Light", [](GameObject& light) { light.AddComponent<Light>(); });
  object.Child("Camera", [&](GameObject& camera) {
    camera.SetActive(false);
    // The mask has a single bit set, so the camera draws just the studio layer. For a layer number
    // of 5 it would be 32.
    camera.AddComponent<Camera>()->CullingMask = 1 << StudioLayer;
    studio->PreviewCameraRef = camera.AddComponent<PreviewCamera>();
  });
}

}  // namespace game
