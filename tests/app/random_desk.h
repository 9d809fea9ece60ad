/*
 * Plays random server actions against a connected client: each call of `Act` or `Exchange` rolls
 * the dice, picks one deed and returns a text that describes it, or an empty text if the deed
 * could not be done. The deeds share two lists. `withdrawn` is a stack of removed entities that
 * `GiveBack` shares again, and `concealed` names components that the server keeps but the client
 * must not see. The first call also hooks into the client connection, so a desk that was never
 * asked to act behaves almost like a plain practice desk. Ids carry meaning throughout: those
 * below 1000 live outside battles, a battle uses the ids just above its own, and things put on the
 * map start at 900000.
 */
#pragma once

#include "account/chat/chat_message.h"
#include "account/chat/chat_rows.h"
#include "account/notices/entity_card.h"
#include "app/prefabs/vehicle_prefabs.h"
#include "app/random_talk.h"
#include "app/weapon_cases.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/module_activation.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/world/boxes/dropped_box.h"
#include "battle/world/objects/deploy_placement.h"
#include "battle/world/objects/ground_object.h"
#include "battle/world/objects/ground_point.h"
#include "battle/world/objects/keyed_spawning.h"
#include "battle/world/objects/prefab_instance.h"
#include "extras/menus/daily/card_reports.h"
#include "framework/exceptions.h"
#include "menus/account/user_level_view.h"
#include "menus/competitions/timed_entries_panel.h"
#include "menus/competitions/timed_entry_rules.h"
#include "menus/play/message_flow.h"
#include "menus/play/play_panel.h"
#include "menus/players/friend_relations.h"
#include "menus/players/friend_rows.h"
#include "menus/results/result_tables.h"
#include "menus/rewards/grant_panel.h"
#include "menus/rewards/item_grid.h"
#include "menus/rewards/item_reward_panel.h"
#include "menus/rewards/reward_popups.h"
#include "menus/rewards/reward_track.h"
#include "menus/rooms/roster_rows.h"
#include "menus/savings/savings_group.h"
#include "menus/stages/stage_components.h"
#include "menus/store/offers/discount_offer.h"
#include "menus/store/offers/offer_components.h"
#include "menus/store/offers/offer_contents.h"
#include "menus/store/offers/offer_notice.h"
#include "menus/store/offers/offer_panel.h"
#include "menus/store/offers/offer_window.h"
#include "menus/store/store_cards.h"
#include "model/battle/battle.h"
#include "model/battle/battle_search.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/items/purchase_events.h"
#include "model/rooms/battle_room_settings.h"
#include "model/rooms/room_components.h"
#include "model/user/user_components.h"
#include "model/vehicle/companion.h"
#include "model/vehicle/shown_vehicle.h"
#include "model/vehicle/weapon_state.h"
#include "net/protocol/shared_marker.h"
#include "practice/practice_desk.h"
#include "ui/looks/entity_picture.h"

namespace test {

/// Does things to the player at random that a real server may do, but the practice server never does.
class RandomDesk : public PracticeDesk {
 public:
  // The constructor sets this, so with several desks it points to the one built last.
  static inline RandomDesk* Latest = nullptr;  // null if no player is connected

  explicit RandomDesk(PracticePlayer& player) : PracticeDesk(player) {
    Latest = this;
    // Closing a popup removes the popup data from the user. `Decorate` toggles components, so
    // without this the next pick of the same data could take it away instead of opening a popup
    // again.
    Answer<ItemPopupClosedEvent>([this](auto&, auto&) {
      if (!dice) return;
      Drop<CounterPopupData>();
      Drop<TextPopupData>();
      Drop<RewardPopupData>();
    });
    // The player's own gun has the id of the battle plus 300, for example 3301 in battle 3001.
    // Other guns, and the second gun from `PutOnMap` with its id from 900000 on, are not counted.
    Answer<BarrelDirectionEvent>([this](auto&, const Targets& weapon) {
      if (Battle() && weapon[0]->Id() == Battle() + 300) ++Shots;
    });
    // A grid item goes away as soon as the client reports it as seen. The lookup by id skips an
    // item that is already gone, for example because it was listed twice.
    Answer<GridItemSeenEvent>([this](auto&, const Targets& targets) {
      for (const EntityPointer& seen : targets) {
        if (dice && seen->HasComponentOf<GridItemMarker>() && Client.Find(seen->Id())) Client.Unshare(seen->Id());
      }
    });
  }

  // A newer desk may already have replaced this one in `Latest`, and then its pointer must stay.
  ~RandomDesk() override {
    if (Latest == this) Latest = nullptr;
  }

  // When the client adds a component itself, the entry that hides this type on the entity is
  // dropped. If it stayed, `ReturnPart` could later remove the client's component and add it
  // again.
  void OnCommand(INetCommand& command) override {
    if (const auto* add = dynamic_cast<ComponentAddCommand*>(&command))
      std::erase(concealed, Part{add->Entity->Id(), &ClassOf(*add->Component)});  // the client has added its own
  }

  int Shots = 0;  // from the player's gun
  bool IsInBattle() const { return Battle() != 0; }
  /// Acts once at random, and returns a description. Returns an empty text if no action was possible.
  std::string Act(Dice& numbers) {
    // Must come first, because it sets `dice`, which the deeds use without a null check.
    Begin(numbers);
    // An entry that is listed twice is twice as likely. There are 15 entries, so `TakeAway` has 2
    // chances in 15 and `Tell` has 1 in 15.
    static constexpr Deed always[] = {&RandomDesk::TakeAway,   &RandomDesk::TakeAway,   &RandomDesk::GiveBack,
                                      &RandomDesk::GiveBack,   &RandomDesk::Repeat,     &RandomDesk::Repeat,
                                      &RandomDesk::ShareThing, &RandomDesk::Decorate,   &RandomDesk::Tell,
                                      &RandomDesk::TakePart,   &RandomDesk::ReturnPart, &RandomDesk::ReturnPart,
                                      &RandomDesk::Invent,     &RandomDesk::Elaborate,  &RandomDesk::Double};
    // These deeds may rely on a battle, since the list is used only if `Battle()` is not 0.
    // `SendPlayerAway` and `PutOnMap` compute ids from the battle without a check, so they must
    // not move to the other list.
    static constexpr Deed inBattle[] = {&RandomDesk::SendPlayerAway, &RandomDesk::GiveBack, &RandomDesk::PutOnMap,
                                        &RandomDesk::PutOnMap,       &RandomDesk::Repeat,   &RandomDesk::TakePart,
                                        &RandomDesk::ReturnPart,     &RandomDesk::Invent,   &RandomDesk::Elaborate};
    // The deeds below count on the user being present: `Tell` fetches him directly, and `Repeat`
    // draws from a list that is not empty only because he is in it.
    if (!Player.IsSignedIn() || !Client.Find(PracticePlayer::UserId)) return {};
    if (dice->Below(60) == 0) return TakeUserAway();
    // In a battle, `Below(4)` gives 0 in one case of four, and then the general list is used even
    // there. Outside a battle it is the only list.
    return (this->*(Battle() && dice->Below(4) ? dice->OneOf(inBattle) : dice->OneOf(always)))();
  }
  /// Replaces vehicles, guns and the map during a battle. Entities are always shared with all their components.
  std::string Exchange(Dice& numbers) {
    Begin(numbers);
    // Nothing resets this, so after one call of `Exchange` the calls of `Act` on the same desk
    // share whole entities too.
    comesWhole = true;
    static constexpr Deed all[] = {&RandomDesk::ExchangeOne, &RandomDesk::ExchangeOne, &RandomDesk::ExchangeOne,
                                   &RandomDesk::ChangeState, &RandomDesk::PutOnMap,    &RandomDesk::SendPlayerAway};
    // Half of the calls give something back first, which keeps the stack of removed entities from
    // growing without end. This happens outside a battle too, where `GiveBack` discards what
    // belonged to a battle.
    if (!withdrawn.empty() && dice->Below(2)) return GiveBack();
    return Battle() ? (this->*dice->OneOf(all))() : "";
  }

  /// Shares all removed entities again, and lets the player's vehicle drive.
  void Restore() {
    while (!withdrawn.empty()) GiveBack();
    // The loop above ends because `GiveBack` pops one entry on each call, even if it then decides
    // not to share it. The player's own vehicle has the id of the battle plus 200.
    ServerEntity* vehicle = Client.Find(Battle() + 200);
    if (!vehicle) return;
    // The wreck ends before the controls come back, in the same order as in `ChangeState`.
    if (vehicle->HasComponentOf<DestroyedComponent>()) Client.Remove<DestroyedComponent>(*vehicle);
    if (!vehicle->HasComponentOf<ControlEnabledComponent>()) Client.Add(*vehicle, With<ControlEnabledComponent>());
  }

 private:
  using Deed = std::string (RandomDesk::*)();

  // `std::exchange` stores the new dice and returns the old pointer, which is null only at the
  // first call. So `TakeOver` runs once; a second run would wrap the event handler in itself
  // again.
  void Begin(Dice& numbers) {
    if (!std::exchange(dice, &numbers)) TakeOver();
    if (Battle()) return;  // the end of a battle removes the objects on its map
    // `PutOnMap` uses 20 ids from `FirstMapThing` on, so this range covers them all.
    for (EntityId id : Between(FirstMapThing, FirstMapThing + 20)) Client.Unshare(id);
  }
  // Installs the two hooks on the client connection: one that tells which components to hide, and
  // one that tolerates failures while events are handled.
  void TakeOver() {
    // The test looks up the pair of entity id and class in `concealed` each time it is called, so
    // a change of that list takes effect at once.
    Client.Faults.Conceals = [this](const ServerEntity& entity, const ClassInfo& type) {
      return std::ranges::find(concealed, Part{entity.Id(), &type}) != concealed.end();
    };
    // The old handler is copied into the lambda before the assignment replaces it. A lambda that
    // called `Client.OnEvent` instead would call itself without end. Only the three listed
    // exceptions are swallowed; others still reach the caller.
    Client.OnEvent = [answer = Client.OnEvent](EcsEvent& event, const Targets& targets) {
      try {
        answer(event, targets);
      } catch (const ComponentNotFoundException&) {  // other desks don't expect the changes of this one
      } catch (const ComponentAlreadyPresentException&) {
      } catch (const KeyNotFoundError&) {
      }
    };
  }

  using Components = std::vector<ComponentPointer>;
  // A snapshot of a removed entity, with all that is needed to share it again under the same id
  // and name.
  struct Withdrawn {
    EntityId Id;
    std::string Name;
    RandomDesk::Components Components;
  };
  // Names one component type on one entity. The class is compared by address, and the entity by id
  // rather than by pointer, so an entry still applies after the entity was removed and shared
  // again.
  struct Part {
    EntityId Entity;
    const ClassInfo* Type;
    bool operator==(const Part&) const = default;
  };
  // Random things get ids from 900 to 959, because `FirstThing` is always combined with
  // `Below(60)`. `FirstMapThing` lies far above the ids that `Battle()` searches, so a thing on
  // the map cannot be taken for a battle.
  static constexpr EntityId FirstThing = 900, Room = 850, FirstMapThing = 900000, LightHull = 100, Forest = 106,
                            Offer = 410;

  static constexpr EntityId Players[] = {801, 802, 803, 804, 805, 899};  // there is no player with the last id

  template <class T>
  void Drop() {
    // Does nothing if the user is gone or lacks the component, so the popup handler can call it
    // for all three kinds without knowing which one was open.
    if (ServerEntity* user = Client.Find(PracticePlayer::UserId); user && user->HasComponentOf<T>())
      Client.Remove<T>(*user);
  }
  // Counts from the clock of the practice player, not from `GameTime::Now()`.
  GameTime In(int seconds) const { return {static_cast<float>(Player.Later.Now + seconds)}; }

  // Returns the ids that are shared at the moment, in ascending order, with both ends of the range
  // included. The result may be empty, so callers check it before they draw from it, unless an
  // entity in the range is known to exist.
  std::vector<EntityId> Between(EntityId first, EntityId last) const {
    std::vector<EntityId> ids;
    for (EntityId id = first; id <= last; ++id) {
      if (Client.Find(id)) ids.push_back(id);
    }
    return ids;
  }
  EntityId Battle() const {  // 0 outside a battle
    // Tries 1001, 2001, 3001 and so on up to 199001, and takes the first entity that has a battle
    // component. The other entities of a battle share its thousand: for battle 3001 the map is
    // 3002, the players start at 3101, the vehicles at 3201 and the guns at 3301.
    for (EntityId id = 1001; id < 200000; id += 1000) {
      const ServerEntity* entity = Client.Find(id);
      if (entity && entity->HasComponentOf<BattleComponent>()) return id;
    }
    return 0;
  }

  // The entity must exist, which the callers ensure. Its name and components are saved before
  // `Unshare`, since the reference should not be used afterwards.
  void Withdraw(EntityId id) {
    const ServerEntity& entity = Client.Get(id);
    withdrawn.push_back({id, std::string(entity.Name()), entity.Components()});
    Client.Unshare(id);
  }

  /// Removes any entity except the user.
  std::string TakeAway() {
    // The range starts one above the user, so he is never picked, and ends at 999, so battles stay
    // untouched. Things that this desk shared itself, from 900 on, can be taken as well.
    const std::vector<EntityId> ids = Between(PracticePlayer::UserId + 1, 999);
    if (ids.empty()) return {};
    Withdraw(dice->OneOf(ids));
    return FormatText("takes away {0} {1}", withdrawn.back().Name, withdrawn.back().Id);
  }

  // Takes the entity that was removed last. The entry is popped in any case, so one that cannot be
  // shared is discarded and not tried again.
  std::string GiveBack() {
    if (withdrawn.empty()) return {};
    // This has to be a copy, because `pop_back` destroys the entry.
    const Withdrawn entity = withdrawn.back();
    withdrawn.pop_back();
    const EntityId battle = Battle();
    // An entity of a battle must not return in another one. For battle 4001, the vehicle 3201 is
    // past because 3 differs from 4, while 4201 may return. Ids from `FirstMapThing` on carry no
    // battle number, so they need only some battle to be running.
    const bool isPast =
        entity.Id > 1000 && (!battle || (entity.Id < FirstMapThing && entity.Id / 1000 != battle / 1000));
    // The id may be in use again, for example because the server has shared a new entity under it.
    // Sharing a second one would clash.
    if (isPast || Client.Find(entity.Id)) return {};
    return FormatText("gives back {0} {1}{2}", entity.Name, entity.Id,
                      Share(entity.Id, entity.Name, entity.Components));
  }

  /// Shares an entity. Sometimes, a part of its components is added later.
  std::string Share(EntityId id, const std::string& name, Components components) {
    // Collects the hidden names for the description, such as ", but for A, B". It stays empty if
    // the entity comes whole.
    std::string note;
    // One entity in three comes incomplete, and then each component that may be missing is hidden
    // in half of the cases.
    if (!comesWhole && dice->OneIn(3)) {
      for (const ComponentPointer& component : components) {
        if (!CanGo(*component) || dice->Below(2)) continue;
        // The entry must exist before the entity is shared below, or the client would be sent the
        // component. `ReturnPart` reveals it later.
        concealed.push_back({id, &ClassOf(*component)});
        note += FormatText("{0}{1}", note.empty() ? ", but for " : ", ", ClassOf(*component).Name);
      }
    }
    // Ids below 1000 are shared through the player, and those of battles and maps directly through
    // the client connection.
    if (id < 1000) {
      Player.Share(id, name, components);
    } else {
      Client.Share(id, components, name);
    }
    return note;
  }

  static bool CanGo(const IComponent& component) {  // whether the component may be missing for a while
    // The set is searched by class name, so a renamed component has to be renamed here too.
    // `Battle()` itself looks for one of these on the server side.
    static const std::set<std::string_view> fixed{"CurrentUserComponent", "SessionComponent", "BattleComponent",
                                                  "SceneRequestComponent", "TeamScoreComponent"};
    return !fixed.contains(ClassOf(component).Name);
  }

  ServerEntity* AnyEntity() {
    const EntityId battle = Battle();
    // During a battle, two picks in three come from the battle, whose ids reach up to 401 above
    // its own. The others come from the entities outside it, and here the user is included.
    const std::vector<EntityId> ids =
        battle && dice->Below(3) ? Between(battle, battle + 401) : Between(PracticePlayer::UserId, 999);
    return ids.empty() ? nullptr : Client.Find(dice->OneOf(ids));
  }

  // Makes a component vanish for the client while the server keeps it. `ReturnPart` is the way
  // back.
  std::string TakePart() {
    ServerEntity* entity = AnyEntity();
    if (!entity || entity->Components().empty()) return {};
    const ComponentPointer part = dice->OneOf(entity->Components());
    const ClassInfo& type = ClassOf(*part);
    // A component that is hidden already cannot be taken again. `Conceals` is set by `TakeOver`,
    // so `Begin` must have run.
    if (!CanGo(*part) || Client.Faults.Conceals(*entity, type)) return {};
    // The order matters: the removal comes before the entry in `concealed`, so the client hears of
    // it, and the component is added again after the entry, so the client does not hear of that.
    // On the server nothing has changed in the end.
    Client.Remove(*entity, type);
    concealed.push_back({entity->Id(), &type});
    Client.Add(*entity, part);
    return FormatText("takes the {0} of {1} {2}", ClassOf(*part).Name, entity->Name(), entity->Id());
  }
  std::string ReturnPart() {
    if (concealed.empty()) return {};
    // A copy, because `std::erase` below moves or destroys the elements of the list.
    const Part part = dice->OneOf(concealed);
    ServerEntity* entity = Client.Find(part.Entity);
    // The entity or its component may have gone since it was hidden. Then the entry is dropped and
    // nothing is sent.
    if (!entity || !entity->HasComponent(*part.Type)) return std::erase(concealed, part), "";
    const ComponentPointer component = entity->ShareComponent(*part.Type);
    // The reverse of `TakePart`: the component is removed while it is still hidden, and added when
    // the entry is gone, so the client sees only the adding. `std::erase` removes all equal
    // entries, so a component that was noted twice is revealed too.
    Client.Remove(*entity, *part.Type);
    std::erase(concealed, part);
    Client.Add(*entity, component);
    return FormatText("adds the {0} to {1} {2}", part.Type->Name, entity->Name(), part.Entity);
  }

  // Hands over the ids of the entities that exist now, inside and outside the battle, so that
  // random components can refer to real entities. The list is not updated, so each deed asks for a
  // new one.
  RandomTalk Talk() const {
    std::vector<EntityId> known = Between(PracticePlayer::UserId, 999);
    if (const EntityId battle = Battle()) {
      const std::vector<EntityId> others = Between(battle, battle + 401);
      known.insert(known.end(), others.begin(), others.end());
    }
    return {*dice, std::move(known)};
  }
  static std::string NamesOf(const Components& components) {
    std::string names;
    for (const ComponentPointer& component : components) {
      names += FormatText("{0}{1}", names.empty() ? "" : ", ", ClassOf(*component).Name);
    }
    return names;
  }

  /// Shares an entity with the components of a random node, so that some feature handles it.
  std::string Invent() {
    // One of 60 ids. If it is taken, the deed is skipped instead of searching for a free one, so
    // fewer things are added as the range fills up.
    const EntityId id = FirstThing + dice->Below(60);
    if (Client.Find(id)) return {};
    Components components;
    RandomTalk talk = Talk();
    for (const ClassInfo* type : RandomTalk::ClassesOfNode(*dice)) components.push_back(talk.Make(*type));
    // `Make` may return null for a class. One null discards the whole invention, because the
    // entity would no longer fit the node it was made for.
    if (components.empty() || std::ranges::count(components, nullptr)) return {};
    return FormatText("shares {0} with {1}{2}", id, NamesOf(components), Share(id, "invention", components));
  }
  /// Adds components to an existing entity, so that it fits another random node.
  std::string Elaborate() {
    ServerEntity* entity = AnyEntity();
    if (!entity) return {};
    Components added;
    RandomTalk talk = Talk();
    // The entity is passed along so that the choice can depend on what it has, and the flag tells
    // whether it is the user.
    for (const ClassInfo* type : RandomTalk::ClassesOfNode(*dice, entity, entity->Id() == PracticePlayer::UserId)) {
      const ComponentPointer component = talk.Make(*type);
      // Unlike in `Invent`, a null skips just this component, and the others are still added.
      if (!component) continue;
      Client.Add(*entity, component);
      added.push_back(component);
    }
    if (added.empty()) return {};
    return FormatText("adds to {0} {1}: {2}", entity->Name(), entity->Id(), NamesOf(added));
  }
  std::string Double() {
    // Ends at 899, so things with ids from `FirstThing` on are not doubled in their turn.
    const std::vector<EntityId> ids = Between(PracticePlayer::UserId + 1, 899);
    const EntityId id = FirstThing + dice->Below(60);
    if (ids.empty() || Client.Find(id)) return {};
    const ServerEntity& first = Client.Get(dice->OneOf(ids));
    // An entity with a component type that may exist only once is not doubled.
    if (std::ranges::any_of(first.ComponentTypes(), [](auto* type) { return RandomTalk::IsOneOfEach(*type); }))
      return {};
    return FormatText("shares {0}, a second {1} {2}{3}", id, first.Name(), first.Id(),
                      Share(id, std::string(first.Name()), first.Components()));
  }

  /// Sends a component again with the same values, which calls the handlers of changes.
  std::string Repeat() {
    const EntityId battle = Battle();
    const std::vector<EntityId> ids =
        battle && dice->Below(3) ? Between(battle, battle + 401) : Between(PracticePlayer::UserId, 999);
    // The list cannot be empty: `Act` has checked that the user exists, and a battle that was
    // found is part of its own range.
    ServerEntity& entity = Client.Get(dice->OneOf(ids));
    const Components components = entity.Components();
    if (components.empty()) return {};
    const ClassInfo& type = ClassOf(*dice->OneOf(components));
    // Only types that derive from `SharedMarker` are sent again; for others the deed ends without
    // effect.
    if (!type.Is(ClassOf<SharedMarker>())) return {};
    Client.SendChange(entity, type);
    return FormatText("repeats the {0} of {1} {2}", type.Name, entity.Name(), entity.Id());
  }

  std::string TakeUserAway() {
    // The saved entities belong to the session that ends here, so they must not be given back in
    // the next one.
    withdrawn.clear();
    if (dice->Below(2)) Client.Unshare(PracticePlayer::UserId);  // sometimes before all other entities
    Player.SignOut();
    return "signs the player out";
  }

  // Entities that the practice server never shares.

  std::string ShareThing() {
    // A name for the description and a function that makes the components. It is a plain function
    // pointer, so the lambdas below cannot capture anything and receive the desk and the new id as
    // arguments.
    struct Thing {
      const char* Name;
      Components (*Make)(RandomDesk& desk, EntityId id);
    };
    static const Thing things[] = {
        {"grant",
         [](auto&, auto) -> Components {
           return {With<GrantMarker>(), With<GrantItemComponent>([](auto& grant) { grant.Id = Forest; })};
         }},
        {"prize",
         [](auto&, auto) -> Components {
           return {With<RewardItemComponent>([](auto& reward) { reward.Item = Forest; })};
         }},
        {"saver",
         [](auto&, EntityId id) -> Components {
           // The group has the id of the new entity as its key, so each saver forms a group of its
           // own. He has 4 of the 10 he needs.
           return {std::make_shared<PoolGroupComponent>(id), Named("Ann"), With<PoolMemberComponent>(),
                   With<OwnAmountComponent>([](auto& own) { own.Amount = 4; }),
                   With<GoalComponent>([](auto& goal) { goal.Amount = 10; })};
         }},
        {"league",
         [](auto& desk, auto) -> Components {
           // The order is 0, 1 or 2, and the threshold follows from it: 0, 100 or 200. Two
           // entities can get the same order.
           const int order = desk.dice->Below(3);
           return {With<ItemTextComponent>(), With<ItemIconComponent>(), With<TrackEntryComponent>([=](auto& entry) {
                     entry.Order = order, entry.Threshold = 100 * order, entry.RewardId = Forest;
                   })};
         }},
        {"notice",
         [](auto&, auto) -> Components {
           return {Named("Storm"), With<NoticeFilter>(),
                   With<NoticeLinesComponent>([](auto& notice) { notice.Lines = {"Hold on"}; })};
         }},
        {"invitation",
         [](auto&, auto) -> Components {
           return {With<MessageNoteComponent>([](auto& note) { note.Text = "Come along"; })};
         }},
        {"item of a batch",
         [](auto& desk, auto) -> Components {
           const int time = desk.dice->Below(9);
           return {With<ItemTextComponent>(), With<GridItemMarker>(), With<GridItemTiming>(),
                   With<GridItemOrder>([=](auto& order) { order.Time = static_cast<float>(time); })};
         }},
        {"gift",
         [](auto&, auto) -> Components { return {With<GiftCountsComponent>([](auto& counts) { counts.First = 3; })}; }},
        {"set of offers",
         [](auto& desk, EntityId id) -> Components {
           // The set ends either after 3 seconds, while it may still be on the screen, or after
           // 9000, which is two and a half hours.
           const GameTime end = desk.In(desk.dice->Below(2) ? 3 : 9000);
           return {std::make_shared<StoreGroup>(id), With<OfferSetComponent>(),
                   With<OfferEndTime>([=](auto& time) { time.End = end; })};
         }},
        {"payment method",
         [](auto&, auto) -> Components {
           return {With<PaymentMethodInfo>(
               [](auto& method) { method.Provider = "a", method.Kind = "bank", method.Title = "Bank"; })};
         }},
        {"offer that ends",
         [](auto& desk, auto) -> Components {
           // Ends after 1 to 8 seconds, so the end is likely to come while the player looks at the
           // offer.
           const GameTime end = desk.In(1 + desk.dice->Below(8));
           return {With<OfferPrice>([](auto& price) { price.Currency = "EUR", price.Amount = 3; }),
                   With<OfferMultipliers>(), With<OfferAmount>([](auto& amount) { amount.Count = 100; }),
                   With<OfferDescription>(), With<OfferEndTime>([=](auto& time) { time.End = end; })};
         }},
        {"site and its room",
         [](auto&, EntityId id) -> Components {
           return {std::make_shared<TimedEntryGroupComponent>(id), With<PictureKeyComponent>(), Named("Dunes"),
                   With<NoticeFilter>([](auto& room) { room.Capacity = 4, room.SideOneOpen = true; })};
         }},
        {"member of the room",
         [](auto& desk, auto) -> Components {
           // Without the room the list stays empty, and `ShareThing` then shares nothing.
           if (!desk.Client.Find(Room)) return {};
           // May be 899, an id without a player, so the room can have a member about whom nothing
           // is known. The same player can also be drawn for several members.
           const EntityId id = desk.dice->OneOf(Players);
           const auto side = static_cast<std::uint8_t>(1 + desk.dice->Below(2));
           return {std::make_shared<RoomGroupComponent>(Room),
                   With<TeamComponent>([=](auto& team) { team.Team = side; }),
                   With<ItemPairComponent>([](auto& vehicle) { vehicle.First = LightHull, vehicle.Second = 103; }),
                   With<RoomMemberComponent>([=](auto& member) { member.UserId = id; })};
         }},
        {"new item", [](auto& desk, auto) -> Components {
           // Shares the components of one of the three hulls from 100 to 102 under a new id. The
           // hull may have been taken away, and then nothing is shared.
           const ServerEntity* hull = desk.Client.Find(LightHull + desk.dice->Below(3));
           return hull ? hull->Components() : Components();
         }}};
    if (dice->OneIn(10)) return ShareSingle();
    const Thing& thing = dice->OneOf(things);
    // The id is drawn before the components are made, because some things use it as the key of
    // their group.
    const EntityId id = FirstThing + dice->Below(60);
    if (Client.Find(id)) return {};
    const Components components = thing.Make(*this, id);
    if (components.empty()) return {};
    return FormatText("shares a {0} {1}{2}", thing.Name, id, Share(id, thing.Name, components));
  }

  /// Shares an entity that can exist only once. The practice server shares its own after some battles.
  std::string ShareSingle() {
    struct Single {
      EntityId Id;
      const char* Name;
      std::vector<const ClassInfo*> Parts;
    };
    // Fixed ids let the lookup below prevent a second one. Both lie above 959, so random things
    // cannot take them, but below 1000, so `TakeAway` can remove them.
    static const Single singles[] = {
        {985, "maps of stages", {&ClassOf<StageLayouts>()}},
        {986,
         "progression",
         {&ClassOf<LayoutNumberComponent>(), &ClassOf<CollectedComponent>(), &ClassOf<StageComponent>(),
          &ClassOf<StageTimerComponent>(), &ClassOf<StageAccessComponent>()}}};
    const Single& single = dice->OneOf(singles);
    if (Client.Find(single.Id)) return {};
    RandomTalk talk = Talk();
    Components components;
    for (const ClassInfo* part : single.Parts) components.push_back(talk.Make(*part));
    return FormatText("shares the {0}{1}", single.Name, Share(single.Id, single.Name, components));
  }

  /// Adds a component to an entity, or removes it.
  std::string Decorate() {
    const GameTime soon = In(1 + dice->Below(20));
    // Pairs of an entity id and the component to toggle on it. The table is not static, because
    // the end time in it is new on each call.
    const std::pair<EntityId, ComponentPointer> all[] = {
        {10, With<CounterPopupData>([](auto& counters) { counters.First = 7; })},
        {10, With<TextPopupData>()},
        {10, With<RewardPopupData>([](auto& reward) {
           reward.Item = Forest;
           reward.SecondItems.Add(Forest, 1);
         })},
        {10, With<OfflineComponent>()},
        {10, With<TrackProgressComponent>([](auto& track) { track.CurrentEntry = FirstThing + 1; })},
        {10, With<ResultComponent>([](auto& result) {
           result.Tables.ListC = {{.RecordId = 10, .ItemIdA = 105, .ItemIdB = 107, .ItemIdC = 100, .ItemIdD = 103}};
           result.Tables.MapId = 600;
         })},
        {Offer, With<OfferEndTime>([&](auto& time) { time.End = soon; })},
        {Offer, With<OfferNoticeComponent>()},
        {Offer, With<DiscountFraction>([](auto& discount) { discount.Fraction = 0.5f; })},
        {Offer, With<DiscountThemeComponent>()},
        {Offer, With<OfferMainItemComponent>([](auto& main) { main.Item = LightHull + 1, main.Name = "A hull"; })},
        {Offer, With<OfferItemCounts>([](auto& goods) { goods.Counts.Add(LightHull + 1, 1); })},
        {LightHull + 1, With<OfferReference>([](auto& reference) { reference.Offer = Offer; })},
        {LightHull + 1, With<SlotPairAComponent>([](auto& pair) { pair.CountA = 1500; })},
        {LightHull + 1, With<SlotPairBComponent>([](auto& pair) { pair.CountB = 150; })},
        {Forest, With<CardStepsMarker>()},
        {801, With<EntryOnlineMarker>()},
        {610, With<LockedMarkerComponent>()},
        {611, With<PickBlockedComponent>()}};
    const auto& [id, component] = dice->OneOf(all);
    ServerEntity* entity = Client.Find(id);
    if (!entity) return {};
    const ClassInfo& type = ClassOf(*component);
    // A pick works as a switch: the first one adds the component and the next one removes it. This
    // also holds for a component that the practice server has set itself, which is removed first.
    const bool hasIt = entity->HasComponent(type);
    hasIt ? Client.Remove(*entity, type) : Client.Add(*entity, component);
    return FormatText("{0} the {1} of {2} {3}", hasIt ? "ends" : "begins", type.Name, entity->Name(), id);
  }

  std::string Tell() {
    ServerEntity& user = Player.User();
    // Texts that are hard to display: an empty one, one with markup, one with placeholders for
    // values that do not exist, and one with an umlaut, an emoji and several line breaks.
    static constexpr const char* texts[] = {"", "hello", "<size=900><color=red>", "{0} {9}", "Grüße 🚙\n\n\n\n"};
    // Gives 0 to 6. There is no case for 4, so it goes to the default branch.
    switch (dice->Below(7)) {
      case 5: {
        ServerEntity* channel = Client.Find(500 + dice->Below(2));
        if (!channel) return {};
        const auto message = Make<ChatMessageReceived>([&](auto& said) {
          said.Text = dice->OneOf(texts);
          said.SenderId = dice->OneOf(Players);
          said.SenderName = "Somebody";
        });
        Client.Send(message, {channel});
        return "passes on what somebody says";
      }
      case 6: {
        const EntityId battle = Battle();
        if (battle == 0) return {};
        const auto message = Make<BattleChatMessageEvent>([&](auto& said) {
          said.Text = dice->OneOf(texts);
          // Gives the battle plus 99 to 106, while the players have the ids from 100 to 105 above
          // it. So the sender is sometimes nobody in this battle.
          said.Sender = battle + 99 + dice->Below(8);
          said.IsGroup = dice->Below(2);
        });
        Client.Send(message, {&Client.Get(battle)});
        return "passes on what somebody says in the battle";
      }
      case 0: {
        const auto rewards = Make<RewardsReceivedEvent>([](auto& given) { given.Items = {{Forest, 1}, {108, 3}}; });
        Client.Send(rewards, {&user});
        return "rewards him";
      }
      case 1:
        // Cycles through the levels 1 to 5: 4 becomes 5, and 5 becomes 1. The component changes
        // before the event is sent, so that a handler of the event finds the new level.
        Client.Change<LevelComponent>(user, [](auto& level) { level.Level = level.Level % 5 + 1; });
        Client.Send(Make<LevelChangedEvent>(), {&user});
        return "gives him another level";
      case 2:
        // Either nothing or a million, the two ends that a display of money has to cope with. As
        // with the level, the event follows the change.
        Client.Change<PrimaryBalanceComponent>(user, [&](auto& money) { money.Amount = dice->Below(2) ? 0 : 1000000; });
        Client.Send(Make<BalanceChangedEvent>(), {&user});
        return "gives him other money";
      case 3: {
        const EntityId id = dice->OneOf(Players);
        Client.Send(Make<PendingIdAddedEvent>([&](auto& asking) { asking.Id = id; }), {&user});
        return FormatText("tells of the request of {0}", id);
      }
      default: {
        const EntityId id = dice->OneOf(Players);
        Client.Send(Make<AcceptedIdRemovedEvent>([&](auto& gone) { gone.Id = id; }), {&user});
        return FormatText("tells that {0} is a friend no more", id);
      }
    }
  }
  // Changes during a battle.

  std::string SendPlayerAway() {
    // Withdraws a player of the battle with his vehicle, his gun and his things on the map. For
    // battle 3001 and number 2 these are 3102, 3202 and 3302. Number 1 is the player himself.
    const EntityId battle = Battle();
    const int number = 1 + dice->Below(6);
    const EntityId vehicle = battle + 199 + number;
    std::vector<EntityId> parts{battle + 99 + number, vehicle, battle + 299 + number};  // the first one is the player
    for (EntityId id : Between(FirstMapThing, FirstMapThing + 20)) {
      // Finds the things that belong to the vehicle by the key of their group. Boxes and drones
      // from `PutOnMap` have no such group, so they stay.
      auto* group = Client.Get(id).TryGetComponentOf<VehicleGroupComponent>();
      if (group && group->Key == vehicle) parts.push_back(id);
    }
    // Some parts may be gone already, and `Withdraw` needs entities that exist.
    std::erase_if(parts, [&](EntityId id) { return !Client.Find(id); });
    // The order is random, so the client cannot count on the gun leaving before its vehicle, or
    // the reverse. `GiveBack` later returns them in the opposite order.
    std::shuffle(parts.begin(), parts.end(), dice->Numbers);
    for (EntityId part : parts) Withdraw(part);
    return FormatText("sends player {0} away", number);
  }

  /// Removes a vehicle, a gun or the map. The new one is shared immediately, or with the next `GiveBack`.
  std::string ExchangeOne() {
    // Half of the draws take number 0, the player's own vehicle, and the other half takes it in
    // one case of six. That makes 7 in 12.
    const EntityId battle = Battle(), number = dice->Below(2) ? 0 : dice->Below(6), weapon = battle + 300 + number;
    // The map, the vehicle, or the gun, which is listed twice and so comes up in half of the
    // cases. The vehicle has the id of its gun minus 100.
    const EntityId all[] = {battle + 1, weapon - 100, weapon, weapon}, id = dice->OneOf(all);
    if (!Client.Find(id)) return {};
    Withdraw(id);
    // The saved components are replaced, so whichever `GiveBack` takes this entry shares a
    // different gun under the old id. A vehicle returns with the components it had.
    if (id == weapon) withdrawn.back().Components = NewGun(weapon - 100);
    const std::string what = FormatText("exchanges {0} {1}", withdrawn.back().Name, id);
    // Two vehicles or guns in three come back at once. `GiveBack` takes the top of the stack,
    // which is the entity just withdrawn. Otherwise the vehicle stays without a gun, or the gun
    // without a vehicle, until a later call.
    if (id != battle + 1) return dice->Below(3) ? what + ": " + GiveBack() : what;
    Client.Share(id, withdrawn.back().Components, withdrawn.back().Name);  // the game needs a map
    withdrawn.pop_back();
    return what;
  }
  // Builds a gun for the vehicle from the settings of a random weapon case and the parts of the
  // medium turret. The name of the turret is drawn separately, so it need not match the weapon.
  Components NewGun(EntityId vehicle) {
    static constexpr const char* turrets[] = {"PracticeTurret", "ArcTurret",    "SprayTurret",
                                              "BoltTurret",     "PelletTurret", "LauncherTurret"};
    const WeaponCase& weapon = dice->OneOf(WeaponCases::All());
    const char* turret = dice->OneOf(turrets);
    Components gun = weapon.Settings();
    for (const ComponentPointer& part : VehicleKinds::MediumTurret()) gun.push_back(part);
    gun.insert(gun.begin(), std::make_shared<VehicleGroupComponent>(vehicle));
    gun.push_back(
        With<ChargeOwnerComponent>([=](auto& charge) { charge.Owner = std::make_shared<ServerEntity>(vehicle); }));
    gun.push_back(With<WeaponKindComponent>([&](auto& kind) { kind.Kind = static_cast<std::uint8_t>(weapon.Kind); }));
    gun.push_back(With<WeaponPartsComponent>([=](auto& parts) { parts.Turret = turret; }));
    return gun;
  }
  /// Turns a vehicle into a wreck or a ghost, or back.
  std::string ChangeState() {
    ServerEntity* vehicle = Client.Find(Battle() + 200 + dice->Below(6));
    if (!vehicle) return {};
    const bool isWreck = vehicle->HasComponentOf<DestroyedComponent>();
    // A wreck always becomes whole again. Another vehicle turns into a wreck in two cases of
    // three, and in the third it becomes a ghost, or stops being one.
    const ComponentPointer state = isWreck || dice->Below(3) ? ComponentPointer(With<DestroyedComponent>())
                                                             : ComponentPointer(With<GhostComponent>());
    const ClassInfo& type = ClassOf(*state);
    const bool hasIt = vehicle->HasComponent(type), drives = vehicle->HasComponentOf<ControlEnabledComponent>();
    // The controls go before the state begins and return after it has ended, so the vehicle never
    // gains them while the chosen state is still on it. The tests of `drives` avoid removing
    // controls that are missing or adding them twice.
    if (!hasIt && drives) Client.Remove<ControlEnabledComponent>(*vehicle);
    hasIt ? Client.Remove(*vehicle, type) : Client.Add(*vehicle, state);
    if (hasIt && !drives) Client.Add(*vehicle, With<ControlEnabledComponent>());
    return FormatText("{0} the {1} of vehicle {2}", hasIt ? "ends" : "begins", type.Name, vehicle->Id());
  }

  std::string PutOnMap() {
    // The owner is one of the six vehicles, from 200 to 205 above the battle. It is drawn even if
    // the id turns out to be taken.
    const EntityId battle = Battle(), id = FirstMapThing + dice->Below(20), owner = battle + 199 + 1 + dice->Below(6);
    if (Client.Find(id)) {
      // A taken id means the thing is withdrawn instead, so it may return through `GiveBack`.
      Withdraw(id);
      return FormatText("takes {0} from the map", withdrawn.back().Name);
    }
    if (!Client.Find(owner)) return {};
    // Ties a thing to its owner. `SendPlayerAway` uses the key to remove it along with the
    // vehicle.
    const auto group = std::make_shared<VehicleGroupComponent>(owner);
    // From -40 to 39 across and from -60 to 59 along, at a height of 4.
    const Vector3 place{static_cast<float>(dice->Below(80) - 40), 4, static_cast<float>(dice->Below(120) - 60)};
    const auto vehicle = std::make_shared<ServerEntity>(owner);  // only the id is sent
    // Goes directly to the client and not through `Share`, so a new thing on the map has no
    // components hidden at first. It can lose some when it is given back.
    const auto share = [&](const char* name, const Components& components) {
      Client.Share(id, components, name);
      return FormatText("puts a {0} {1} of {2} on the map", name, id, owner);
    };
    switch (dice->Below(6)) {
      case 0:
        return share(
            "box",
            {With<ModelKeyComponent>([](auto& model) { model.Key = "Crate"; }),
             With<BoxKindKeyComponent>([](auto& kind) { kind.Key = "CrateKind"; }), With<BoxDropSettings>(),
             With<BoxDropTimeComponent>([](auto& drop) { drop.StartTime = GameTime::Now(); }),
             With<BoxPositionComponent>([&](auto& box) { box.Position = place; }), With<BoxRotationComponent>()});
      case 1:
        return share("mine", {group, With<PrefabKeyComponent>([](auto& key) { key.Key = "mine"; }),
                              With<ObjectRadiusComponent>([](auto& area) { area.Radius = 3; }),
                              With<ObjectPositionComponent>([&](auto& mine) { mine.Position = place; })});
      case 2:
        return share("shield",
                     {group, With<TeamComponent>([](auto& team) { team.Team = 1; }), With<DeployedObjectComponent>()});
      case 3:
        return share("drone", {With<OwnerReferenceComponent>([&](auto& drone) { drone.OwnerEntity = vehicle; }),
                               With<CompanionSettings>([](auto& settings) {
                                 settings.Offset = {0, 4, 0};
                                 settings.PullGain = 400;
                                 settings.MaxPullForce = 4000;
                               })});
      case 4:
        return share("module", {group, With<NeedsGroundAhead>(), With<DeployProgress>(), With<ActivationDelay>(),
                                With<WeaponCharge>([](auto& charge) { charge.Value = 1; }),
                                With<ModuleChargeRate>([](auto& rate) { rate.Rate = 0.1f; }),
                                With<ModuleChargeCost>([](auto& cost) { cost.Cost = 0.5f; }),
                                With<ChargeOwnerComponent>([&](auto& charge) { charge.Owner = vehicle; })});
      default: {
        // Has the same owner as the vehicle's real gun but an id of the map, so two guns belong to
        // one vehicle for a while.
        Components gun = NewGun(owner);
        gun.push_back(With<ChargePool>([](auto& store) { store.Max = 1; }));
        gun.push_back(With<PoolRegeneration>([](auto& store) { store.Rate = 0.5f; }));
        gun.push_back(With<ModuleChargeCost>([](auto& cost) { cost.Cost = 0.8f; }));
        return share("second gun", gun);
      }
    }
  }

  // The type has to be named in the call, since it cannot be deduced from a lambda with an `auto`
  // parameter.
  template <class T>
  static ComponentPointer With(const std::function<void(T&)>& fill = {}) {
    return Make<T>(fill);
  }
  static ComponentPointer Named(const char* text) {
    return With<NameTextComponent>([=](auto& name) { name.Text = text; });
  }

  // Belongs to the caller and is replaced on each call of `Act` or `Exchange`. The event handlers
  // only test it for null and do not roll it.
  Dice* dice = nullptr;  // null without a random player
  bool comesWhole = false;
  // Used as a stack, with the last removed entity at the end. `ExchangeOne` relies on this when it
  // edits the entry it has just pushed.
  std::vector<Withdrawn> withdrawn;
  std::vector<Part> concealed;  // components that are hidden from the client, but not from the server
};

}  // namespace test
