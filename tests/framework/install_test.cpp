/*
 * Fills named lists with INSTALL and checks that Installers::Run works through one list by
 * ascending number, with equal numbers sorted by name. The installers append words to one shared
 * string, which shows the order they ran in.
 */
#include "framework/install.h"

#include "framework/framework_test.h"

using namespace game;

namespace {

std::string installed;
class RadarSystem : public EntityLookup {
 public:
  RadarSystem() { installed += "Radar "; }
};
class AlarmSystem : public EntityLookup {
 public:
  AlarmSystem() { installed += "Alarm "; }
};
void CountSystems(IEngineService& engine) { installed += &engine == &*Injected<IEngineService>() ? "engine " : "? "; }
void Announce() { installed += "announced "; }

// RadarSystem is written before AlarmSystem and shares its number, so "Alarm Radar" in the result
// can come only from sorting by name.
INSTALL("InstallTest", 500, RadarSystem);
INSTALL("InstallTest", 500, AlarmSystem);
INSTALL("InstallTest", 7, Announce);
INSTALL("InstallTest", 600, CountSystems);
INSTALL("InstallTest.Other", 1, RadarSystem);

using InstallTest = FrameworkTest;

}  // namespace

TEST_F(InstallTest, RunsAListByNumberThenByName) {
  Installers::Run("InstallTest", engine);
  EXPECT_EQ(installed, "announced Alarm Radar engine ");
  EXPECT_THROW(Installers::Run("InstallTest.Other", engine), Error);  // the system is there already
  Installers::Run("InstallTest.Unknown", engine);
}
