#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The scene in which the entity plays: of the map of a battle, of the menu of a lobby.
struct SceneRequestComponent : PlainComponent, SharedMarker {
  std::string ScenePath;  // "Maps/Harbour.scene" and "Harbour" are one scene
  FIELDS(PlainComponent, ScenePath)
  Ref<Object> Payload;  // handed on with the request
};

/// Loads a scene in place of those that are there. Sent to the entity that needs it.
struct LoadSceneByNameEvent : EcsEvent {
  std::string SceneName;
  Ref<Object> Payload;
  FIELDS(EcsEvent, SceneName, Payload)
};
struct SceneLoadingMarker : PlainComponent {};  // on the entity whose scene was asked for last

/// To the battle, and so to its server: the map is there, vehicles can come.
struct BattleReadyEvent : EcsEvent, SharedMarker {};
/// To the other lobbies: this one has gone, and its menu with it.
struct MenuLeftEvent : EcsEvent {};

/// Says that a map is built, or a menu; it stands beside an EntityBehaviour right below the root of its scene.
class MapSceneAnnouncer : public Behaviour, public IComponent {};
class MenuSceneAnnouncer : public Behaviour, public IComponent {};

/// By this number the server names an object of a map.
class MapObjectId : public Behaviour {
 public:
  int Id = 0;
  FIELDS(Behaviour, Id)
};

// On the entity, once its scene is there.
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
