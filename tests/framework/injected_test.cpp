/*
 * Checks how the service registry fills static Injected fields. A field takes the first service
 * registered under exactly its class and keeps it until Reset, which destroys the services and
 * empties the field for the next registration.
 */
#include "framework/injected.h"

#include <gtest/gtest.h>

using namespace game;

namespace {

struct IRadio {
  virtual ~IRadio() = default;
  virtual int Channel() const = 0;
};
struct ILamp {
  virtual ~ILamp() = default;
};
// Reports its channel to the list, if there is one, when it is destroyed, which reveals the order.
struct Radio : ILamp, IRadio {
  explicit Radio(int channel, std::vector<int>* ended = nullptr) : channel(channel), ended(ended) {}
  ~Radio() override {
    if (ended) ended->push_back(channel);
  }
  int Channel() const override { return channel; }
  int channel;
  std::vector<int>* ended;
};
struct Driver {
  static inline Injected<IRadio> Radio;
};

class ServiceRegistryTest : public testing::Test {
 protected:
  ~ServiceRegistryTest() override { ServiceRegistry::Reset(); }
};

}  // namespace

TEST_F(ServiceRegistryTest, FillsOnlyTheClassThatWasRegistered) {
  EXPECT_FALSE(Driver::Radio);
  EXPECT_THROW(Driver::Radio->Channel(), NullReferenceError);

  auto radio = std::make_shared<Radio>(7);
  ServiceRegistry::Instance().Register<Radio>(radio);
  // Registering under the concrete class does not fill a field of the interface.
  EXPECT_FALSE(Driver::Radio);
  ServiceRegistry::Instance().Register<IRadio>(radio);
  EXPECT_EQ(Driver::Radio->Channel(), 7);

  ServiceRegistry::Instance().Register<IRadio>(std::make_shared<Radio>(8));
  EXPECT_EQ(Driver::Radio->Channel(), 7);
}

TEST_F(ServiceRegistryTest, ResetDestroysServicesInReverseOrder) {
  struct User {
    // Works only if the radio still exists when the user is destroyed.
    ~User() { *Seen = Driver::Radio->Channel(); }
    int* Seen;
  };
  std::vector<int> ended;
  int seen = 0;
  ServiceRegistry::Instance().Register<IRadio>(std::make_shared<Radio>(1, &ended));
  ServiceRegistry::Instance().Register<ILamp>(std::make_shared<Radio>(2, &ended));
  ServiceRegistry::Instance().Register(std::make_shared<User>(&seen));
  ServiceRegistry::Reset();
  EXPECT_EQ(seen, 1);
  // The user goes first, then lamp 2, then radio 1.
  EXPECT_EQ(ended, (std::vector{2, 1}));
  EXPECT_FALSE(Driver::Radio);
  ServiceRegistry::Instance().Register<IRadio>(std::make_shared<Radio>(3));
  EXPECT_EQ(Driver::Radio->Channel(), 3);
}
