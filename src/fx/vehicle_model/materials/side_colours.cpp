/*
 * Tints the side material of vehicle parts with the colour for own, friend or foe. Painting starts
 * from the vehicle when its relation or driver input appears, and from a part when it appears or
 * gets other materials, so the order of creation does not matter. Both ways end in Dye, which
 * colours the material found in the part's renderer.
 */
#include "battle/teams/relation_marker.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "fx/vehicle_model/materials/vehicle_renderers.h"
#include "model/groups.h"
#include "model/vehicle/model_parts.h"
#include "render/materials/paint_shader.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

/// Colours a part of each vehicle by its side, so that players can distinguish friends and enemies.
class SideColourSystem : public EntityLookup {
 public:
  struct VehicleNode : Node {
    Has<RelationMarkerComponent> Relation;
  };
  struct OwnNode : VehicleNode {
    Has<DriveInputComponent> Driver;
  };
  struct PartNode : Node {
    Has<PartRendererComponent> Part;
  };
  using Parts = Joined<VehicleGroupComponent, NodeList<PartNode>>;

  SideColourSystem() {
    On<&SideColourSystem::Paint>();
    On<&SideColourSystem::PaintOwn>();
    On<&SideColourSystem::PaintLatePart>();
  }

  void Paint(ComponentAddedEvent&, VehicleNode& vehicle, Parts parts) {
    for (PartNode& part : parts) Dye(part, vehicle);
  }
  // The driver input can come after the relation, when the parts already have another colour.
  void PaintOwn(ComponentAddedEvent& added, OwnNode& vehicle, Parts parts) { Paint(added, vehicle, parts); }
  void PaintLatePart(AnyOf<ComponentAddedEvent, MaterialArrayChangedEvent>, PartNode& part,
                     Joined<VehicleGroupComponent, VehicleNode> vehicle) {
    Dye(part, *vehicle);
  }

 private:
  static void Dye(PartNode& part, VehicleNode& vehicle) {
    if (Ref<Material> side = VehiclePaintUtil::FindSideMaterial(part.Part->Renderer))  // null on a wreck
      side->SetColor(PaintShaderIds::PaintColor, ColourOf(vehicle));
  }
  static Color ColourOf(VehicleNode& vehicle) {
    // Tested first, so the own vehicle gets its colour whatever its relation is.
    if (vehicle.Entity->HasComponentOf<DriveInputComponent>()) return UiSurface::Own;
    // Any kind other than 2 counts as foe.
    return vehicle.Relation->Kind == 2 ? UiSurface::Friend : UiSurface::Foe;
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, SideColourSystem);

}  // namespace game
