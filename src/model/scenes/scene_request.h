#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The scene that an entity needs: the map for a battle, the menu for a lobby.
struct SceneRequestComponent : PlainComponent, SharedMarker {
  std::string ScenePath;  // path or name: "Maps/Harbour.scene" equals "Harbour"
  FIELDS(PlainComponent, ScenePath)
  Ref<Object> Payload;  // passed on with the request
};

/// Replaces the current scenes with another one. Sent to the entity that needs it.
struct LoadSceneByNameEvent : EcsEvent {
  std::string SceneName;
  Ref<Object> Payload;
  FIELDS(EcsEvent, SceneName, Payload)
};
struct SceneLoadingMarker : PlainComponent {};  // on the entity whose scene was requested last

/// To the battle and its server: the map is loaded, vehicles can be created.
struct BattleReadyEvent : EcsEvent, SharedMarker {};
/// To the remaining lobbies: a lobby and its menu were removed.
struct MenuLeftEvent : EcsEvent {};

/// Announce a loaded map or menu. Next to an EntityBehaviour, directly below the root of the scene.
class MapSceneAnnouncer : public Behaviour, public IComponent {};
class MenuSceneAnnouncer : public Behaviour, public IComponent {};

/// The number by which the server refers to an object of a map.
class MapObjectId : public Behaviour {
 public:
  int Id = 0;
  FIELDS(Behaviour, Id)
};

// On the entity, once its scene is loaded.
struct MapObjectIndexComponent : PlainComponent {
  OrderedMap<int, Ref<Transform>> Objects;
};
struct MapRootComponent : PlainComponent {
  Ref<GameObject> Root;
  FIELDS(PlainComponent, Root)
};
struct MenuRootComponent : PlainComponent {
  Ref<GameObject> Root;
  FIELDS(PlainComponent, Root)
};

}  // namespace game
