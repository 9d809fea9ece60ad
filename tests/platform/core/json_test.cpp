/*
 * Checks that records are written as exact JSON text and read back to the same values, and that
 * unsuitable text is refused with a FormatError. Loadout gathers the kinds of field that the
 * converter handles, from numbers and enums to maps and shared pointers to derived classes.
 * Reading fills an existing record, so several tests give it values first to see what is kept and
 * what is replaced.
 */
#include "platform/core/json.h"

#include <gtest/gtest.h>

#include <cmath>

#include "platform/core/containers.h"
#include "platform/core/curves.h"
#include "platform/core/errors.h"
#include "platform/core/hash128.h"

using namespace platform;

namespace {

enum class Slot { Hull, Turret };
// The names are what JSON contains: Slot::Turret is written as "Turret", and an unknown name is
// refused.
NAMES(Slot, Hull, Turret)

struct Shot : Described {
  int Damage = 0;
  FIELDS(Described, Damage)
};
struct RicochetShot : Shot {
  float Angle = 0;
  // The fields of the base are written before those of the derived class, so Damage comes before
  // Angle.
  FIELDS(Shot, Angle)
};
REGISTER(Shot);
// Registration lets the reader create the class from the name in the "Class" key.
REGISTER(RicochetShot);

struct Loadout {
  std::string Name;
  bool Ready = false;
  std::int64_t Id = 0;
  float Mass = 0;
  double Ratio = 0;
  Slot Place = Slot::Hull;
  Vector3 Position;
  std::optional<int> Level, Rank;
  std::vector<std::string> Tags;
  OrderedMap<std::string, std::vector<int>> Prices;
  std::array<int, 3> Fixed{};
  std::shared_ptr<Shot> First, Second, Third;
  Hash128 Version;
  AnimationCurve Curve;
  // The order of this list is the order of the keys in the text.
  RECORD(Name, Ready, Id, Mass, Ratio, Place, Position, Level, Rank, Tags, Prices, Fixed, First, Second, Third, Version,
         Curve)
};

}  // namespace

TEST(Json, WritesAndReadsARecord) {
  // The Id is 2^53 + 1, which a double cannot hold, so whole numbers must not pass through one.
  // 0.1f must be written as 0.1 and not with the digits of the nearest double.
  Loadout loadout{.Name = "a\"\\/\n\x01ß", .Ready = true, .Id = 9007199254740993, .Mass = 0.1f, .Ratio = 1e300};
  loadout.Place = Slot::Turret;
  loadout.Position = {1, -2.5f, 1e-8f};
  loadout.Rank = 4;
  loadout.Tags = {"x", ""};
  loadout.Prices["gold"] = {1, 2};
  loadout.Prices["air"] = {};
  loadout.Fixed = {7, 8, 9};
  auto ricochet = std::make_shared<RicochetShot>();
  ricochet->Damage = 5, ricochet->Angle = 30;
  // First holds exactly its declared class, so no "Class" is written. Second holds a derived class
  // and needs the key to be read back, and Third stays null.
  loadout.First = std::make_shared<Shot>();
  loadout.Second = ricochet;
  loadout.Version = Hash128::Parse("12345678901234567890123456789012");
  loadout.Curve = {{0, 1}};

  const std::string text = ToJson(loadout);
  EXPECT_EQ(text,
            "{\"Name\":\"a\\\"\\\\/\\n\\u0001ß\",\"Ready\":true,\"Id\":9007199254740993,\"Mass\":0.1,\"Ratio\":1E+300,"
            "\"Place\":\"Turret\",\"Position\":{\"X\":1,\"Y\":-2.5,\"Z\":1E-08},\"Level\":null,\"Rank\":4,\"Tags\":["
            "\"x\",\"\"],"
            "\"Prices\":{\"gold\":[1,2],\"air\":[]},\"Fixed\":[7,8,9],\"First\":{\"Damage\":0},"
            "\"Second\":{\"Class\":\"RicochetShot\",\"Damage\":5,\"Angle\":30},\"Third\":null,"
            "\"Version\":\"12345678901234567890123456789012\","
            "\"Curve\":{\"Keys\":[{\"Time\":0,\"Value\":1,\"InTangent\":0,\"OutTangent\":0}]}}");
  Loadout again;
  // Old values must not show through: null clears the optional Level, and the list replaces "old"
  // instead of adding to it.
  again.Level = 3;
  again.Tags = {"old"};
  FromJson(text, again);
  EXPECT_EQ(ToJson(again), text);
  FromJson(ToJson(loadout, true), again);
  EXPECT_EQ(ToJson(again), text);
}

TEST(Json, CanBeIndented) {
  struct Pair {
    int A = 1;
    std::vector<int> B{2, 3}, C;
    RECORD(A, B, C)
  } pair;
  // An indented list puts its items on lines of their own, but an empty one stays as [].
  EXPECT_EQ(ToJson(pair, true), "{\n    \"A\": 1,\n    \"B\": [\n        2,\n        3\n    ],\n    \"C\": []\n}");
}

TEST(Json, FieldsWithoutAKeyStayUnchanged) {
  Loadout loadout{.Name = "kept", .Mass = 3};
  // Unknown keys are skipped with their nested content, the last of two equal keys wins, and null
  // leaves a plain number as it was. NaN has no JSON number, so it is read from a string.
  FromJson("{\"Unknown\": [{\"a\": {}}], \"Id\": 1, \"Id\": 2, \"Mass\": null, \"Ratio\": \"NaN\"}", loadout);
  EXPECT_EQ(loadout.Name, "kept");
  EXPECT_EQ(loadout.Id, 2);
  EXPECT_EQ(loadout.Mass, 3);
  EXPECT_TRUE(std::isnan(loadout.Ratio));
}

TEST(Json, RefusesValuesThatDoNotFit) {
  // Besides broken syntax, this covers text after the end, a fraction or a too large number for an
  // integer, 1 for a bool, a class that is not a Shot, a short hash and invalid UTF-8.
  for (std::string bad : {"", "{", "{\"Id\": 1} x", "[]", "3", "{\"Id\": \"x\"}", "{\"Id\": 1.5}",
                          "{\"Id\": 99999999999999999999}", "{\"Ready\": 1}", "{\"Tags\": {}}", "{\"Tags\": \"x\"}",
                          "{\"Position\": [1]}", "{\"Place\": \"Wing\"}", "{\"First\": {\"Class\": \"Loadout\"}}",
                          "{\"First\": {\"Class\": \"Nothing\"}}", "{\"Version\": \"1\"}", "{\"Name\": \"\xFF\"}"}) {
    Loadout loadout;
    EXPECT_THROW(FromJson(bad, loadout), FormatError) << bad;
  }
  Loadout loadout;
  // A million open brackets must end in an error and not exhaust the stack, while a hundred levels
  // under an unknown key are still accepted.
  EXPECT_THROW(FromJson(std::string(1000000, '['), loadout), FormatError);
  FromJson("{\"Unknown\": " + std::string(100, '[') + std::string(100, ']') + "}", loadout);
}
