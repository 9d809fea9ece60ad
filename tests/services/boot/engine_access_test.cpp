/*
 * Sends events through EngineAccess to a system that records them. The loop replaces the
 * registered engine and repeats the calls, so an engine remembered from the first round would
 * leave the second Till empty.
 */
#include "services/boot/engine_access.h"

#include <gtest/gtest.h>

using namespace game;

namespace {

struct PriceEvent : EcsEvent {
  int Value = 0;
};
class Till : public EntityLookup {
 public:
  Till() { On<&Till::Pay>(); }
  void Pay(PriceEvent& event, Each<Node> node) { Paid += FormatText("{0}:{1} ", node->Entity->Name(), event.Value); }
  std::string Paid;
};

}  // namespace

TEST(EngineAccess, UsesTheCurrentEngine) {
  auto start = [] {
    ServiceRegistry::Reset();
    auto engine = std::make_shared<Engine>(nullptr, std::make_shared<GroupRegistry>());
    Till& till = engine->RegisterSystem<Till>();
    engine->Start();
    // From here the registry keeps the engine alive, and with it the returned Till.
    ServiceRegistry::Instance().Register<IEngineService>(engine);
    return &till;
  };
  for (int i = 0; i < 2; ++i) {
    Till* till = start();
    std::shared_ptr<IEntity> shop = EngineAccess::CreateEntity("shop").Share();
    EngineAccess::CallEngineGenericWithArg<PriceEvent>(*shop);
    EngineAccess::SendValueEvent<&PriceEvent::Value>(3, shop);
    // Null is ignored here but throws for SendEventToOwnEntity.
    EngineAccess::SendEventToBoundEntity<PriceEvent>(nullptr);
    EXPECT_THROW(EngineAccess::SendEventToOwnEntity<PriceEvent>(nullptr), NullReferenceError);
    EXPECT_EQ(till->Paid, "shop:0 shop:3 ");
  }
  ServiceRegistry::Reset();
  EngineAccess::SendEventToBoundEntity<PriceEvent>(nullptr);  // works without an engine
}
