#pragma once

#include "framework/system.h"

namespace game {

struct AssetLoadOptions;
struct AssetRequestComponent;
struct BattleComponent;
struct CurrentUserComponent;
struct LoadedAssetComponent;
struct LoadSceneByNameEvent;
struct LobbyComponent;
struct MapRootComponent;
class MapSceneAnnouncer;
struct MenuRootComponent;
class MenuSceneAnnouncer;
struct SceneLoadingMarker;
struct SceneRequestComponent;
struct SignedOutSignal;

/// Loads the map of a battle: its bundle, its scene, and the objects to which the server can refer.
class MapSceneSwitchSystem : public EntityLookup {
 public:
  /// Name of the root of a map or menu. This root is destroyed when another scene is loaded; all other roots stay.
  static constexpr std::string_view ExcludedRootName = "sceneroot";  // compared in lower case

  struct RequestNode : Node {
    Has<SceneRequestComponent> Request;
    Has<AssetRequestComponent> Content;
  };
  struct ReadyNode : Node {
    Has<SceneRequestComponent> Request;
    Has<LoadedAssetComponent> Content;
    Lacks<SceneLoadingMarker> IsNew;
  };
  struct LobbyNode : Node {
    Has<LobbyComponent> Lobby;
  };
  struct AnnouncerNode : Node {
    Has<MapSceneAnnouncer> Announcer;
  };
  struct MapNode : Node {
    Has<MapRootComponent> Root;
  };
  struct BattleNode : Node {
    Has<BattleComponent> Battle;
  };

  MapSceneSwitchSystem();
  static void MarkRootsPersistent();
  void NotifyGroup(ComponentAddedEvent& event, RequestNode& map, All<NodeList<LobbyNode>> lobbies);
  void RequestSceneLoad(ComponentAddedEvent& event, ReadyNode& map);
  void BindSceneRoot(ComponentAddedEvent& event, AnnouncerNode& announcer, All<RequestNode> map);
  void ReportReady(ComponentAddedEvent& event, MapNode& map, All<BattleNode> battle);
  void DestroyRoot(ComponentRemovedEvent& event, MapNode& map);
};

/// Loads the menu of a lobby. The menu belongs to one account. When the player signs out, the menu is destroyed with
/// all its state, and a new one is loaded.
class MenuSceneSwitchSystem : public EntityLookup {
 public:
  struct LobbyNode : Node {
    Has<LobbyComponent> Lobby;
    Has<SceneRequestComponent> Request;
  };
  struct AnnouncerNode : Node {
    Has<MenuSceneAnnouncer> Announcer;
  };
  struct MenuNode : LobbyNode {
    Has<MenuRootComponent> Menu;
  };
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
  };

  MenuSceneSwitchSystem();
  static void MarkRootsPersistent();
  void RequestSceneLoad(ComponentAddedEvent& event, LobbyNode& lobby);
  void BindSceneRoot(ComponentAddedEvent& event, AnnouncerNode& announcer, All<LobbyNode> lobby);
  void NotifyOthers(ComponentRemovedEvent& event, LobbyNode& lobby, All<NodeList<LobbyNode>> lobbies);
  void Close(SignedOutSignal& event, Node& session, All<NodeList<MenuNode>> menus);  // while the user's entity exists
  void Renew(ComponentRemovedEvent& event, UserNode& user, All<NodeList<MenuNode>> menus);

 private:
  void LoadMenu(LobbyNode& lobby);
};

/// Loads scenes for entities, and restarts the game.
class SceneSwitchSystem : public EntityLookup {
 public:
  struct LoadingNode : Node {
    Has<SceneLoadingMarker> Loading;
  };

  SceneSwitchSystem();
  void LoadRequestedScene(LoadSceneByNameEvent& event, Node& node, All<Optional<LoadingNode>> before);
  static void RestartGame();
};

}  // namespace game
