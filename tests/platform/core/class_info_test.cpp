/*
 * Checks how classes are found by type, name, number and object. `Horn` is registered and `Part`
 * is not, which shows what registration adds.
 */
#include "platform/core/class_info.h"

#include <gtest/gtest.h>

#include "platform/core/fields.h"

using namespace platform;

namespace {

struct IHonks {
  virtual ~IHonks() = default;
};
struct Part : Described {
  int Count = 0;
  FIELDS(Described, Count)
};
struct Horn : Part, IHonks {
  static constexpr std::int64_t Uid = 4711;
  float Pitch = 1;
  FIELDS(Part, Pitch)
};
REGISTER(Horn);

}  // namespace

TEST(ClassInfo, KnowsNameBasesAndInterfaces) {
  const ClassInfo& horn = ClassOf<Horn>();
  EXPECT_EQ(horn.Name, "Horn");
  EXPECT_TRUE(horn.Is(ClassOf<Part>()));
  EXPECT_TRUE(horn.Is(ClassOf<IHonks>()));
  EXPECT_FALSE(ClassOf<Part>().Is(horn));
}

TEST(ClassInfo, FindsRegisteredClassesOnly) {
  EXPECT_EQ(ClassInfo::Find("Horn"), &ClassOf<Horn>());
  EXPECT_EQ(ClassInfo::FindUid(4711), &ClassOf<Horn>());
  // `ClassOf` knows `Part` by its type, but the search by name covers registered classes.
  EXPECT_EQ(ClassInfo::Find("Part"), nullptr);
  std::unique_ptr<Described> made(ClassOf<Horn>().Create());
  EXPECT_EQ(&ClassOf(*made), &ClassOf<Horn>());
}

TEST(ClassInfo, KeepsLocalClassesOfOneNameApart) {
  struct LocalClass : std::type_info {  // the compiler describes classes of unnamed namespaces like this
    explicit LocalClass(const char* name) : std::type_info(name) {}
  };
  // Two arrays with equal text at different addresses; each holds 22 characters and the final
  // zero. The leading asterisk marks names that are compared by address and not by text.
  static const char names[][23] = {"*N12_GLOBAL__N_14LampE", "*N12_GLOBAL__N_14LampE"};
  static const LocalClass one(names[0]), other(names[1]);
  EXPECT_NE(&FindClass(one), &FindClass(other));
  // Asking again with the same description must give the same entry.
  EXPECT_EQ(&FindClass(other), &FindClass(other));
}
