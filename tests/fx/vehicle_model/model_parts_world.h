/*
 * Gives scene tests a fixture whose battle world runs the systems for mounted and dropped parts,
 * lasting objects and sounds, scenes, slots and attached objects; ModelTest installs them and
 * records events.
 */
#pragma once

#include "fx/vehicle_model/model_world.h"
#include "platform/graphics/light.h"
#include "platform/graphics/skinned_mesh_renderer.h"
#include "platform/machine/screen.h"
#include "platform/machine/testing.h"

namespace test {

using namespace game;

class SceneEffectsTest : public ModelTest {
 protected:
  SceneEffectsTest()
      : ModelTest({"PartMountSystem", "PartDropSystem", "PartLevelSystem", "PersistentSoundSystem",
                   "PersistentObjectSystem", "ModelSceneSystem", "PartRendererSystem", "ModelSlotSystem",
                   "AttachedObjectSystem"}) {}
};

}  // namespace test
