/*
 * Asks a gate query while a handler in the world and the switch on the object itself agree or
 * disagree.
 */
#include "extras/devtools/entities/query_gate.h"

#include <gmock/gmock.h>

#include "support/battle_world.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::EndsWith;

class VetoSystem : public EntityLookup {
 public:
  VetoSystem() { On<&VetoSystem::Answer>(); }
  void Answer(GateQueryEvent& query, Node&) { query.Denied = Denies; }
  // Static, so the test can set it without access to the system instance.
  static inline bool Denies = false;
};

TEST(QueryGate, OpensOnlyIfAllHandlersAndTheObjectAgree) {
  test::BattleWorld world([](IEngineService& engine) { engine.RegisterSystem<VetoSystem>(); });
  const auto gate = GameObject::Create("Gate")->AddComponent<GateSwitch>();
  // Of these pairs only the first, no denial and an open switch, is allowed.
  for (auto [denies, isOpen] : {std::pair(false, true), {true, true}, {false, false}}) {
    VetoSystem::Denies = denies;
    gate->IsOpen = isOpen;
    EXPECT_EQ(QueryGate::IsAllowed(gate->GetGameObject()), isOpen && !denies);
  }
}

}  // namespace
}  // namespace game
