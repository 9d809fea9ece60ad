/*
 * Supplies repeatable random numbers, and components filled with random values for tests.
 * RandomTalk::ClassesOfNode picks classes that a registered node needs together, and Make creates
 * a component of one class. Make hands the component to VisitFields, which calls Field for its
 * fields; Field chooses a value by the kind of the field and calls itself for nested ones. The
 * flag isComplete carries the result back from any depth, so one RandomTalk can make only one
 * component at a time.
 */
#pragma once

#include <random>

#include "framework/group.h"
#include "framework/nodes/node_registry.h"
#include "net/protocol/shared_marker.h"
#include "net/server/game_server.h"
#include "services/loop/game_time.h"

namespace test {

using namespace game;

/// Generates random numbers, which are always the same for the same seed.
struct Dice {
  std::mt19937 Numbers;

  // Gives 0 to limit - 1, so the limit must be above 0. The standard fixes the numbers of
  // std::mt19937 but not those of its distributions, so the plain remainder keeps a seed's meaning
  // the same with each library. The raw number 4294967295 with limit 10 gives 5.
  int Below(int limit) { return static_cast<int>(Numbers() % static_cast<unsigned>(limit)); }
  bool OneIn(int limit) { return Below(limit) == 0; }
  template <class List>
  auto& OneOf(List&& list) {
    // The list must not be empty and must lie in one block of memory. The result refers into the
    // list, so with a temporary list it has to be copied within the same expression.
    return std::data(list)[Below(static_cast<int>(std::size(list)))];
  }
};

/// Creates components with random values, and finds combinations of components that some feature handles.
class RandomTalk : FieldVisitor {
 public:
  RandomTalk(Dice& dice, std::vector<EntityId> known) : dice(dice), known(std::move(known)) {}

  /// Returns null if the class needs an object that cannot be created at random.
  ComponentPointer Make(const ClassInfo& type) {
    // Field only ever clears this flag, so a failure of the previous component would otherwise
    // spoil this one.
    isComplete = true;
    // A keyed component gets its id at creation, and its fields are not visited.
    if (type.MakeKeyed)
      return std::dynamic_pointer_cast<IComponent>(std::shared_ptr<Described>(type.MakeKeyed(AnyId())));
    auto made = std::dynamic_pointer_cast<IComponent>(std::shared_ptr<Described>(type.Create()));
    dynamic_cast<Described&>(*made).VisitFields(*this);
    // All fields are visited even after one has failed, and the unfinished component is then
    // dropped.
    return isComplete ? made : nullptr;
  }

  /// Whether the component may exist only once, such as a part of the user, a room or a battle, or needs an object. For
  /// the user (`isUser`), all components of the user are allowed.
  static bool IsOneOfEach(const ClassInfo& type, bool isUser = false) {
    // Classes are matched by name, so a renamed class silently leaves these lists and may then be
    // added at random. RatingComponent gives true by default and false for the user, while
    // HealthComponent gives true in both cases.
    static const std::set<std::string_view> ofUser{
        "ChatMutedMarker",         "EntryInvitationsComponent", "KnownTextComponent",   "LevelRewardsComponent",
        "LinkedNameComponent",     "LinksOffComponent",         "ListSourceComponent",  "NamedStatisticsComponent",
        "NoticeListComponent",     "NoticeValueComponent",      "OfflineComponent",     "PanelBusyMarker",
        "PanelLeaderComponent",    "PartyLeaderMarker",         "PoolOfferComponent",   "PoolRangeComponent",
        "PrimaryBalanceComponent", "RatingComponent",           "ResendDelayComponent", "ResultComponent",
        "RoomCodePriceComponent",  "SecondaryBalanceComponent", "SeriesComponent",      "SideScoresComponent",
        "SourceBalanceComponent",  "SourceLevelComponent",      "SourceModeComponent",  "TrackProgressComponent",
        "TutorialHistoryComponent"};
    static const std::set<std::string_view> ofOthers{"AssetRequestComponent",
                                                     "ComponentLinkComponent",
                                                     "PreparedComponent",
                                                     "SpawnRequestComponent",
                                                     "BattleComponent",
                                                     "CountdownSourceComponent",
                                                     "CurrentUserComponent",
                                                     "DriveInputComponent",
                                                     "FreeForAllMarker",
                                                     "HealthComponent",
                                                     "ControlEnabledComponent",
                                                     "NameComponent",
                                                     "LevelRewardTextsComponent",
                                                     "LobbyComponent",
                                                     "LocalPlayerComponent",
                                                     "LoginSettingsComponent",
                                                     "LookupKeyComponent",
                                                     "PartyMarker",
                                                     "RoomSettingsComponent",
                                                     "SceneRequestComponent",
                                                     "SearchComponent",
                                                     "SearchSizeComponent",
                                                     "ServerKeyComponent",
                                                     "SessionComponent",
                                                     "ShownGroupsComponent",
                                                     "SlotLevelTable",
                                                     "SpawnAreaSettings",
                                                     "StageComponent",
                                                     "StageLayouts",
                                                     "StageTimerComponent",
                                                     "StorageKeyComponent",
                                                     "SurvivalModeMarker",
                                                     "TeamScoreComponent",
                                                     "VehiclePartsComponent",
                                                     "YawFollowSettings"};
    return ofOthers.contains(type.Name) || (!isUser && ofUser.contains(type.Name));
  }

  /// Returns the components of a random node that some system handles. For an existing entity, returns only the
  /// components that it lacks.
  static std::vector<const ClassInfo*> ClassesOfNode(Dice& dice, const ServerEntity* entity = nullptr,
                                                     bool isUser = false) {
    // Without an entity, or with one that has no components, this stays empty and all nodes are
    // candidates. Otherwise a random component of the entity narrows them to nodes that mention
    // it, so that additions are likely to complete something.
    const NodeDescription::Types having = entity ? entity->ComponentTypes() : NodeDescription::Types();
    const auto canBeShared = [&](const ClassInfo* type) {
      // Behaviours are left out even if they are shared, since only plain data is wanted here;
      // keyed classes need no marker.
      const bool isData = type->Make && type->Is(ClassOf<SharedMarker>()) && !type->Is(ClassOf<Behaviour>());
      return (isData || type->MakeKeyed) && !IsOneOfEach(*type, isUser);
    };
    const INodeRegistry& nodes = *Injected<INodeRegistry>();
    const auto& all =
        having.empty() ? nodes.AllDescriptionsWithComponents() : nodes.DescriptionsMentioning(*dice.OneOf(having));
    // A node is drawn again if the entity already has all of it, or if one missing class cannot be
    // shared. After 50 failed draws the result is empty, which callers must expect.
    for (int tries = 0; tries < 50 && !all.empty(); ++tries) {
      NodeDescription::Types types = dice.OneOf(all)->RequiredTypes;
      // For an entity with A and B, a node that requires A, B and C leaves only C.
      std::erase_if(types, [&](const ClassInfo* type) { return std::ranges::find(having, type) != having.end(); });
      if (types.empty() || !std::ranges::all_of(types, canBeShared)) continue;
      // Sorts by a flag in descending order, which puts the keyed classes first.
      std::ranges::sort(types, std::greater(), [](const ClassInfo* type) { return type->MakeKeyed != nullptr; });
      return types;
    }
    return {};
  }

 private:
  // With an empty list the first condition decides alone, and no number is drawn. Otherwise one
  // call in five gives 404 instead of an id from the list.
  EntityId AnyId() { return known.empty() || dice.OneIn(5) ? 404 : dice.OneOf(known); }

  void Field(std::string_view, const FieldKind& kind, void* value) override {
    static constexpr const char* numbers[] = {"0", "0", "1", "1", "2", "3", "7", "100", "-1", "0.5", "-2147483648"};
    static constexpr const char* texts[] = {"",    "Crate",   "mine", "{0}",       "{0} {5}",
                                            "3-7", "#FF8000", "a, b", "statusGems"};
    // The order of the cases matters: the exact types come first, so that ids, entities and times
    // get fitting values instead of falling into a more general case below.
    if (kind.Type == typeid(EntityId)) {
      *static_cast<EntityId*>(value) = dice.Below(2) ? AnyId() : dice.Below(10);
    } else if (kind.Type == typeid(std::shared_ptr<IEntity>)) {
      // Without known entities the pointer stays as the new component has it.
      if (!known.empty())
        *static_cast<std::shared_ptr<IEntity>*>(value) = std::make_shared<ServerEntity>(dice.OneOf(known));
    } else if (kind.Type == typeid(GameTime)) {
      *static_cast<GameTime*>(value) = GameTime::Now() + static_cast<float>(dice.Below(40) - 10);
    } else if (kind.Fields) {
      // Nested fields return to this same visitor, so one that cannot be made also rejects the
      // outermost component.
      kind.Fields(value, *this);
    } else if (kind.Add) {
      // An optional value gets 0 or 1 elements, any other collection 0 to 3. Only maps have a Key,
      // which is filled before its element.
      for (int left = dice.Below(kind.IsOptional ? 2 : 4); left > 0; --left) {
        kind.Add(value, [&](void* key, void* element) {
          if (kind.Key) Field("", *kind.Key, key);
          Field("", *kind.Element, element);
        });
      }
    } else if (kind.Base) {
      isComplete = false;
    } else if (kind.ReadText) {
      // Values go through the parser of the field, so each type reads the text in its own way. 0
      // and 1 are twice as likely as other numbers; -2147483648 is the smallest 32-bit integer.
      kind.ReadText(value, kind.IsNumber ? dice.OneOf(numbers) : dice.OneOf(texts));
    }
  }

  Dice& dice;
  std::vector<EntityId> known;
  bool isComplete = true;
};

}  // namespace test
