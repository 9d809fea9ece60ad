#include "app/scene_request.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/physics/collider.h"
#include "services/math/game_layers.h"

namespace game {
namespace {

/// Driven on and bumped into; a second collider stops shots.
void AddSurface(GameObject& map, const char* name, const Vector3& centre, const Vector3& size) {
  map.Child(name, [&](GameObject& surface) {
    surface.GetTransform()->SetLocalPosition(centre);
    surface.IsStatic = true;
    surface.Layer = 11;
    surface.AddComponent<BoxCollider>()->Size = size;
    surface.Child("Shot at", [&](GameObject& stop) {
      stop.Layer = 23;
      stop.AddComponent<BoxCollider>()->Size = size;
    });
  });
}

/// Level ground of 200 m x 200 m, with a wall around it and a few to hide behind.
void BuildPracticeMap() {
  GameObject::Create("SceneRoot", [](GameObject& map) {
    map.AddComponent<EntityBehaviour>();
    AddSurface(map, "Ground", {0, -5, 0}, {200, 10, 200});
    for (float side : {-1.0f, 1.0f}) {
      AddSurface(map, "Border", {side * 101, 2, 0}, {2, 14, 204});
      AddSurface(map, "Border", {0, 2, side * 101}, {204, 14, 2});
      AddSurface(map, "Wall", {side * 40, 1.5f, 0}, {20, 3, 2});
      AddSurface(map, "Wall", {0, 1.5f, side * 25}, {2, 3, 14});
    }
    map.Child("Announcer", [](GameObject& announcer) {
      announcer.AddComponent<EntityBehaviour>()->EnableScoped = true;
      announcer.AddComponent<MapSceneAnnouncer>();
    });
  });
}

const bool isDefined = (SceneManager::Define("PracticeMap", &BuildPracticeMap), true);

}  // namespace
}  // namespace game
