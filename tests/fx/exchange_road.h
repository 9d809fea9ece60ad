/*
 * Lets a test act as the server of a running battle: it shares, unshares and alters entities, runs
 * the game for a moment and then looks at what the client shows. Changes go through `server`,
 * while the static lookups read the client's entities and their materials. Ids tie the two sides
 * together, as a gun has its vehicle's id plus 100. The helpers that add, remove or exchange
 * something also let game time pass, so a test can check the result right after the call.
 */
#pragma once

#include <gtest/gtest.h>

#include "app/battle_run.h"
#include "app/prefabs/vehicle_prefabs.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/make.h"
#include "framework/system.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "model/groups.h"
#include "model/vehicle/model_parts.h"
#include "model/vehicle/weapon_state.h"
#include "net/movement/movement_packet.h"
#include "platform/machine/testing.h"
#include "practice/practice_player.h"
#include "render/materials/paint_shader.h"

namespace game {

/// Changes what the server shares during a battle in which no bot drives.
class ExchangeRoad : public testing::Test {
 protected:
  using Components = std::vector<std::shared_ptr<IComponent>>;

  // Ids without an entity are skipped, as the battle need not fill this whole range.
  ExchangeRoad() {
    for (EntityId bot = vehicle + 1; bot <= vehicle + 5; ++bot) {
      if (server.Find(bot)) server.Remove<ControlEnabledComponent>(server.Get(bot));
    }
    run.Run(3);  // until other vehicles can no longer drive through it
  }

  /// Removes an entity and returns its shared components.
  Components Take(EntityId id) {
    // The list holds shared pointers, so the components outlive the entity and can be shared again
    // later.
    Components all = server.Get(id).Components();
    server.Unshare(id);
    run.Run(0.2f);
    return all;
  }
  void GiveBack(EntityId id, const Components& all) {
    server.Share(id, all);
    run.Run(0.5f);
  }
  template <class T>
  void Add(EntityId id) {
    server.Add(server.Get(id), std::make_shared<T>());
    run.Run(0.2f);
  }
  template <class T>
  void Remove(EntityId id) {
    if (server.Get(id).HasComponentOf<T>()) server.Remove<T>(server.Get(id));  // some effects end by themselves
    run.Run(0.2f);
  }

  /// Replaces a vehicle's gun, or adds another one with the given id.
  void Arm(EntityId of, int kind, const char* turret, const Components& settings, EntityId id = 0) {
    // Without an id the vehicle's own gun is removed and its id taken over, for example 1100 for
    // vehicle 1000. With an id nothing is removed, so the new gun joins the one already there.
    if (id == 0) server.Unshare(id = of + 100);
    Components all{std::make_shared<VehicleGroupComponent>(of), std::make_shared<PlayerGroupComponent>(of - 100),
                   Make<ShotCooldownSettings>([](auto& shot) { shot.Seconds = 0.5f; }),
                   Make<WeaponKindComponent>([&](auto& weapon) { weapon.Kind = static_cast<std::uint8_t>(kind); }),
                   Make<WeaponPartsComponent>([&](auto& model) { model.Turret = turret; })};
    for (const Components& parts : {VehicleKinds::MediumTurret(), settings}) {
      all.insert(all.end(), parts.begin(), parts.end());
    }
    GiveBack(id, all);
  }
  void Fire(float seconds) {
    platform::Press(platform::KeyCode::Space);
    run.Run(seconds);
    platform::Release(platform::KeyCode::Space);
  }
  /// Places a vehicle that another client drives.
  void Place(EntityId other, const Vector3& position, const Quaternion& rotation = Quaternion::Identity) {
    // No game time passes here, so the caller has to run the game before checking the result.
    server.Send(Make<MovementReceivedEvent>([&](auto& movement) {
                  // The state is optional and must be created before its fields are set.
                  movement.Packet.State.emplace();
                  movement.Packet.State->Position = position;
                  movement.Packet.State->Orientation = rotation;
                }),
                {&server.Get(other)});
  }

  static IEntity& Known(EntityId id) { return EntityLookup::GetEntityById(id); }
  static Ref<Renderer> Look(EntityId id) {
    return EntityLookup::GetEntityById(id).GetComponentOf<PartRendererComponent>().Renderer;
  }
  // Reads the material that the renderer has at this moment, so the result follows each exchange
  // of materials.
  static std::string NameOfLook(EntityId id) { return Look(id)->SharedMaterial()->Name(); }
  static float Effect(EntityId id) { return Look(id)->SharedMaterial()->GetFloat(PaintShaderIds::EffectFloat); }
  static std::pair<Color, Color> Colours(EntityId id) {  // colours of paint and side
    return {VehiclePaintUtil::FindPaintMaterial(Look(id))->GetColor(PaintShaderIds::PaintColor),
            VehiclePaintUtil::FindSideMaterial(Look(id))->GetColor(PaintShaderIds::PaintColor)};
  }

  // The order of these members matters: the run needs the machine, the vehicle's id comes from
  // entering the battle with that run, and the gun's id is derived from it.
  test::PracticeMachine machine;
  test::GameRun run{machine};
  const EntityId vehicle = test::EnterBattle(run).Id(), gun = vehicle + 100;
  ServerClient& server = machine.Server.Player().Client;
};

}  // namespace game
