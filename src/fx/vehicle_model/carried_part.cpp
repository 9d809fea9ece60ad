/*
 * Controls how parts look and where they are while vehicles carry them or they lie on the ground.
 * The VehicleGroupComponent of a part decides: with it, PartMountSystem hangs the part on its
 * carrier and PartLevelSystem makes it half transparent; without it, PartDropSystem lays it at its
 * DropPointComponent. While the part hangs, TrailingPartSwing turns it by the direction of travel.
 * Colour and transparency go to the same material copy, which PartMaterialHolder makes on first
 * use. The first child of a part's object takes the swing, the height and the scale, so the model
 * needs one.
 */
#include "fx/vehicle_model/carried_part.h"

#include "battle/hud/hud_nodes.h"
#include "framework/system.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "platform/graphics/renderer.h"
#include "services/math/mend_number.h"
#include "ui/looks/ui_surface.h"

namespace game {

REGISTER(CarriedPartModel);
REGISTER(CarriedPartSettings);
REGISTER(DropPointComponent);
REGISTER(PartOwnerLink);

void TrailingPartSwing::SetReference(const Ref<Transform>& carrier) {
  Reference = carrier;
  LastPosition = carrier->Position();  // set here, so that the first update sees no movement
}
void TrailingPartSwing::Start() {
  SwingChild = PartObject->GetTransform()->GetChild(0);
  Companion = PartObject->GetComponent<SwingCompanion>();
}

// Does nothing for a part without a parent. LastPosition then grows old, but mounting the part
// calls SetReference, which renews it.
void TrailingPartSwing::Update() {
  Ref<Transform> carrier = PartObject->GetTransform()->Parent();
  if (!carrier || !Reference) return;
  Vector3 position = Reference->Position();
  // The way since the last frame, along the carrier's own forward axis. It is a distance and not a
  // speed, so the same MoveThreshold needs a faster vehicle at a higher frame rate.
  float ahead = Reference->InverseTransformDirection(position - LastPosition).Z;
  // Between the two thresholds the old target stays, so a vehicle that stops or slides sideways
  // does not swing the part round.
  if (ahead > MoveThreshold) TargetYaw = 0;
  if (ahead < -MoveThreshold) TargetYaw = -180;
  // Subtracting the parent's yaw cancels the way the mount is turned: at 90 degrees the target for
  // driving forward is -90. Each frame covers a share of the remaining angle equal to its seconds,
  // so with 90 degrees left a frame of 0.02 seconds turns the part by 1.8, and the swing slows
  // towards its end.
  Yaw = Mathf::LerpAngle(Yaw, TargetYaw - carrier->LocalEulerAngles().Y, Time::DeltaTime());
  SwingChild->SetLocalEulerAngles({0, Yaw, 0});
  LastPosition = position;
  WatchUpsideDown();
}
// Counts only unbroken time upside down: one frame with the up axis above the horizon starts it
// again from 0. Lying exactly on the side, with Y at 0, counts as upside down.
void TrailingPartSwing::WatchUpsideDown() {
  if (PartObject->GetTransform()->Up().Y > 0) {
    UpsideDownTime = 0;
    Companion->Value = 0;
  } else {
    UpsideDownTime += Time::DeltaTime();
    // Until the delay is over, both fields of the companion keep what they had.
    if (UpsideDownTime < FlipDelay) return;
    Companion->Value = FlipValue;
  }
  Companion->Rate = CompanionRate;
}

// Gives this part a material of its own, so that colour and transparency do not spread to others
// that share the original. The first call makes the copy and puts it on all mesh renderers below,
// inactive ones too; later calls return the same copy. Change the material only through here.
const Ref<Material>& PartMaterialHolder::Own() {
  if (!std::exchange(isOwn, true)) {
    Material = Object::Instantiate(Material);
    for (const auto& look : GetComponentsInChildren<MeshRenderer>(true)) look->SetSharedMaterial(Material);
  }
  return Material;
}

namespace {

class PartModelSystem : public EntityLookup {
 public:
  struct PartNode : Node {
    Has<CarriedPartModel> Model;
  };
  PartModelSystem() { On<&PartModelSystem::RequestModel>(); }
  void RequestModel(ComponentAddedEvent&, PartNode& part) {
    OptionalAsset::Request(*part.Entity, part.Model->Name, ClassOf<ModelSourceComponent>());
  }
};

/// Makes carried parts half transparent.
class PartLevelSystem : public EntityLookup {
 public:
  struct PartNode : Node {
    Has<SceneObjectComponent> Model;
    Has<CarriedPartSettings> Settings;
  };
  // Adds the carrier to the node, so that picking a part up completes the node and dropping it
  // breaks it. These two moments set the level to 0.5 and back to 1.
  struct CarriedNode : PartNode {
    Has<VehicleGroupComponent> Carrier;
  };
  PartLevelSystem() {
    On<&PartLevelSystem::SetHalf>();
    On<&PartLevelSystem::SetFull>();
  }
  void SetHalf(ComponentAddedEvent&, CarriedNode& part) { SetLevel(*part.Model, 0.5f); }
  void SetFull(ComponentRemovedEvent&, CarriedNode& part) { SetLevel(*part.Model, 1); }

 private:
  static void SetLevel(const SceneObjectComponent& model, float value) {
    VehiclePaintUtil::SetEffectFloat(model.GameObject->GetComponent<PartMaterialHolder>()->Own(), value);
  }
};

/// Colours each part by its side.
class PartColourSystem : public EntityLookup {
 public:
  struct PartNode : Node {
    Has<SceneObjectComponent> Model;
    Has<CarriedPartSettings> Settings;
    Has<TeamGroupComponent> Side;
  };
  using SideNode = NodeWith<TeamComponent>;
  PartColourSystem() {
    On<&PartColourSystem::Colour>();
    On<&PartColourSystem::ColourForPlayer>();
  }

  void Colour(ComponentAddedEvent&, PartNode& part, Joined<TeamGroupComponent, NodeList<SideNode>> sides,
              All<Optional<HudNodes::LocalPlayer>> player) {
    // Without a local player, parts of the team with number 1 get the friendly colour and the
    // others the hostile one. A part whose side is not found counts as hostile.
    const bool isFirst = !sides.empty() && sides[0].Its->Team == 1;  // for players who only watch
    Paint(part, player ? player->Side->Key == part.Side->Key : isFirst);
  }
  // Paints all parts again, because those that were there before the player got their colour by
  // the rule for watchers.
  void ColourForPlayer(ComponentAddedEvent&, HudNodes::LocalPlayer& player, Each<All<PartNode>> part) {
    Paint(*part, player.Side->Key == part->Side->Key);
  }

 private:
  static void Paint(const PartNode& part, bool isFriendly) {
    part.Model->GameObject->GetComponent<PartMaterialHolder>()->Own()->SetColor(isFriendly ? UiSurface::Friend
                                                                                           : UiSurface::Foe);
  }
};

/// Attaches parts to the vehicles that carry them.
class PartMountSystem : public EntityLookup {
 public:
  static constexpr Vector3 MountOffset{0.5f, 0, -1};

  struct PartNode : Node {
    Has<SceneObjectComponent> Model;
    Has<PartOwnerLink> Owner;
    Has<CarriedPartSettings> Settings;
    Has<VehicleGroupComponent> Carrier;
  };
  struct CarrierNode : Node {
    Has<RigidbodyComponent> Body;
    Has<PartOwnerLink> Owner;
    Has<MountPointComponent> Place;
  };
  // Part and carrier can become complete in either order, so each has a handler that looks for the
  // other.
  PartMountSystem() {
    On<&PartMountSystem::MountPart>();
    On<&PartMountSystem::MountPartsOfNew>();
    On<&PartMountSystem::KeepParts>();
  }

  void MountPart(ComponentAddedEvent&, PartNode& part, Joined<VehicleGroupComponent, CarrierNode> carrier) {
    Mount(part, *carrier);
  }
  void MountPartsOfNew(ComponentAddedEvent&, CarrierNode& carrier, Each<Joined<VehicleGroupComponent, PartNode>> part) {
    Mount(*part, carrier);
  }

  /// Leaves the parts where their carrier was, until the server sends a position.
  void KeepParts(ComponentRemovedEvent&, CarrierNode& carrier, All<NodeList<PartNode>> parts) {
    // The list holds the parts of all vehicles, so the parent tells which of them hang on this
    // one. They are detached because an object is destroyed together with its parent.
    for (PartNode& part : parts) {
      Ref<Transform> place = part.Model->GameObject->GetTransform();
      if (place->Parent() == carrier.Place->Mount) place->SetParent(nullptr);
    }
  }

 private:
  static void Mount(PartNode& node, CarrierNode& carrier) {
    // A part is not hung on a carrier that has the same owner as the part itself.
    if (node.Owner->Owner == carrier.Owner->Owner) return;
    const Ref<GameObject>& object = node.Model->GameObject;
    const CarriedPartSettings& settings = *node.Settings;
    Ref<Transform> part = object->GetTransform();
    part->SetParent(carrier.Place->Mount);
    part->SetLocalPosition(MountOffset);
    // Without a mount or a child there is nothing to arrange, and GetChild(0) below needs the
    // child.
    if (!part->Parent() || part->ChildCount() == 0) return;
    Ref<Transform> child = part->GetChild(0);
    part->SetLocalEulerAngles(Vector3::Zero);
    child->SetLocalScale(Vector3::One * settings.CarriedScale);
    part->SetLocalScale(Vector3::One);
    child->SetLocalPosition({0, settings.CarriedHeight, 0});
    // Clears a flip value that may be left from an earlier carrier.
    object->GetComponent<SwingCompanion>()->Value = 0;
    Ref<TrailingPartSwing> swing = object->GetComponent<TrailingPartSwing>();
    swing->FlipDelay = settings.FlipDelay;
    swing->FlipValue = settings.FlipValue;
    swing->CompanionRate = settings.CompanionRate;
    swing->MoveThreshold = settings.MoveThreshold;
    // Also renews LastPosition, so the distance between an old carrier and this one is not taken
    // for movement.
    swing->SetReference(carrier.Body->Transform());
  }
};

/// Places dropped parts on the ground.
class PartDropSystem : public EntityLookup {
 public:
  struct PartNode : Node {
    Has<DropPointComponent> Place;
    Has<SceneObjectComponent> Model;
    Has<CarriedPartSettings> Settings;
  };
  struct LyingNode : PartNode {
    Lacks<VehicleGroupComponent> IsFree;
  };
  PartDropSystem() {
    On<&PartDropSystem::PlaceNew>();
    On<&PartDropSystem::DropPart>();
  }

  void PlaceNew(ComponentAddedEvent&, PartNode& part) {
    if (!part.Model->GameObject->GetTransform()->Parent()) Drop(part);  // otherwise a vehicle carries it
  }
  /// Polls, because the server can change the position before or after it takes the part from its carrier.
  void DropPart(FrameEvent&, LyingNode& part) {
    const Ref<Transform> object = part.Model->GameObject->GetTransform();
    // False once Drop has run, because it detaches the part and puts it at exactly this position.
    // A part at rest therefore costs one comparison per frame.
    if (object->Parent() || object->Position() != part.Place->Position) Drop(part);
  }

 private:
  static void Drop(PartNode& node) {
    Ref<Transform> part = node.Model->GameObject->GetTransform();
    // Comes before SetPosition, which reads the same field.
    MendVector("the place of a part", node.Place->Position, 100000);
    Ref<Transform> child = part->GetChild(0);
    // Read before the angles are overwritten, so the part keeps the yaw that its swing had
    // reached.
    float heading = child->LocalEulerAngles().Y;
    part->GetComponent<SwingCompanion>()->Value = 0;
    child->SetLocalEulerAngles({0, heading, 0});
    child->SetLocalScale(Vector3::One * node.Settings->DroppedScale);
    child->SetLocalPosition(Vector3::Zero);
    // Detaches before placing, so that the position and angles below are not tied to a carrier.
    // Only the yaw is kept: a part that hung at (20, 75, 10) lies at (0, 75, 0), upright even if
    // its carrier was tilted.
    part->SetParent(nullptr);
    part->SetPosition(node.Place->Position);
    part->SetEulerAngles({0, part->EulerAngles().Y, 0});
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, PartModelSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, PartLevelSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, PartColourSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, PartMountSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, PartDropSystem);

}  // namespace game
