/*
 * Checks YAML documents from text to typed objects and back: parsing with exact error positions,
 * limits on nesting and on repeated values, reading and merging ConfigData, and filling registered
 * classes through their fields. The fixture registers a converter for Vector3 with the injected
 * service before each of its tests, and Gun and Tank serve as target classes. One test without the
 * fixture puts a Vector3 through the binary protocol codec.
 */
#include "net/protocol/protocol_buffer.h"
#include "net/protocol/vector3_codec.h"
#include "services/config/config_data.h"
#include "services/config/vector3_converter.h"
#include "services/services_test.h"

using namespace game;

namespace {

struct Gun : Described {
  int Damage = 1;
  FIELDS(Described, Damage)
};
struct Tank : Described {
  float MaxSpeed = 5;
  bool Turns = false;
  std::string Name = "none";
  std::optional<int> Crew;
  std::vector<Gun> Guns;
  std::shared_ptr<Gun> Spare;
  Vector3 Muzzle;
  FIELDS(Described, MaxSpeed, Turns, Name, Crew, Guns, Spare, Muzzle)
};
REGISTER(Gun);
REGISTER(Tank);

class Documents : public ServicesTest {
 protected:
  Documents() { yaml->RegisterTypeConverter(std::make_shared<Vector3YamlConverter>()); }
  std::shared_ptr<ConfigData> Parse(std::string_view text) {
    return std::dynamic_pointer_cast<ConfigData>(yaml->Parse(text));
  }
  Injected<IYamlService> yaml;
};

// Only Error and its subclasses are caught. The text "no error" makes a call that wrongly succeeds
// show up as a failed match.
std::string MessageOf(const std::function<void()>& action) {
  try {
    action();
  } catch (const Error& error) {
    return error.ToText();
  }
  return "no error";
}

}  // namespace

TEST_F(Documents, BrokenTextNamesLineAndColumn) {
  // Columns count from 1: in the second case b stands in column 3 and the reported column 4 is its
  // colon; in the alias case the * is the eleventh character.
  constexpr std::pair<const char*, const char*> cases[] = {
      {"a: 1\nb: [1, 2\nc: 3", "line 3"},
      {"a: 1\n  b: 2", "line 2, column 4"},
      {"a: 1\nb: 2\na: 3", "line 3, column 1: duplicate key \"a\""},
      {"- 1\n- 2", "line 1, column 1: a document must be a mapping, not a list"},
      {"a: &x {b: *x}", "line 1, column 11: an alias is inside the value that it repeats"},
      {"[1]: 2", "a key must be a text, not a list"},
  };
  for (auto [text, expected] : cases) {
    EXPECT_THAT(MessageOf([&] { yaml->Parse(text); }), testing::HasSubstr(expected)) << text;
  }
  std::string path = Write("broken.yml", "a: {");
  EXPECT_THAT(MessageOf([&] { yaml->Load(path); }), testing::HasSubstr(path + ", line 1"));
}

TEST_F(Documents, ExpandingAndDeeplyNestedTextsAreRefused) {
  EXPECT_THROW(yaml->Parse("a: " + std::string(100'000, '[')), YamlException);
  EXPECT_THROW(yaml->Parse("a: " + std::string(100'000, '{')), YamlException);
  EXPECT_THAT(MessageOf([&] { yaml->Parse("a: " + std::string(100'001, '[')); }), testing::HasSubstr("brackets"));
  std::string text = "a0: &a0 [x, x, x, x, x, x, x, x, x, x]\n";
  // Each line repeats the one before it ten times, so a11 stands for 10^12 values in a text of
  // about 700 characters.
  for (int i = 1; i < 12; ++i) {
    std::string before = "*a" + std::to_string(i - 1);
    text += FormatText("a{0}: &a{0} [{1}, {1}, {1}, {1}, {1}, {1}, {1}, {1}, {1}, {1}]\n", i, before);
  }
  EXPECT_THROW(yaml->Parse(text), YamlException);
}

TEST_F(Documents, ValuesStayTextsUntilTheyAreRead) {
  // The three leading bytes are a UTF-8 byte order mark, which must not become part of the key
  // "yes".
  auto document = Parse("\xEF\xBB\xBFyes: 007\nempty:\nlist: [1, {a: b}]\ncopy: &c {n: 1}\nsame: *c");
  EXPECT_EQ(document->GetString("yes"), "007");
  EXPECT_EQ(document->GetValue<int>("yes"), 7);
  EXPECT_EQ(document->GetString("empty"), "");
  EXPECT_TRUE(document->Get("empty")->Keys().empty());
  EXPECT_EQ(document->Get("copy"), document->Get("copy"));  // each call returns the same document
  // Only copy changes: the alias same keeps its 1, so the two do not share one value after the
  // merge.
  document->Merge(*Parse("copy: {n: 2}"));
  EXPECT_EQ(document->Get("copy")->GetString("n"), "2");
  EXPECT_EQ(document->Get("same")->GetString("n"), "1");
  EXPECT_THROW(document->GetString("absent"), ConfigKeyMissingException);
  EXPECT_THROW(document->GetString("list"), ConfigValueTypeException);
  EXPECT_THROW(document->GetNodes("list"), ConfigValueTypeException);
  EXPECT_THROW(document->GetListOf<int>("list"), ConfigValueTypeException);
  EXPECT_TRUE(Parse("# nothing yet\n")->Keys().empty());
}

TEST_F(Documents, EachCallerGetsACopyOfAnObject) {
  auto document = Parse(
      "maxSpeed: 12.5\nturns: yes\nname: Rex\ncrew: 4\nguns: [{damage: 3}, {}]\nspare: {damage: 9}\n"
      "muzzle: {z: 3, x: 1, y: -2.5}");
  auto tank = document->GetObjectOf<Tank>();
  EXPECT_EQ(tank->MaxSpeed, 12.5f);
  EXPECT_TRUE(tank->Turns);
  EXPECT_EQ(tank->Name, "Rex");
  EXPECT_EQ(tank->Crew, 4);
  ASSERT_EQ(tank->Guns.size(), 2u);
  // 3 from the first gun plus 1, the default that the empty entry keeps.
  EXPECT_EQ(tank->Guns[0].Damage + tank->Guns[1].Damage, 4);
  EXPECT_TRUE(tank->Muzzle.Equals({1, -2.5f, 3}));
  tank->Name = "changed";
  tank->Spare->Damage = 0;
  auto other = document->GetObjectOf<Tank>();
  EXPECT_EQ(other->Name, "Rex");
  EXPECT_EQ(other->Spare->Damage, 9);

  // Here both calls hand out one object instead of copies, so a change made by one holder is seen
  // by the other.
  auto shared = document->GetObjectShared(ClassOf<Tank>(), true);
  EXPECT_EQ(document->GetObject(ClassOf<Tank>()), shared);
}

TEST_F(Documents, ErrorsNameThePlaceOfTheWrongValue) {
  // Places are given as a path with indexes from 0. Keys need a lower-case first letter, and an
  // empty value, which GetString reads as an empty text, is an error for a float field.
  constexpr std::pair<const char*, const char*> cases[] = {
      {"guns: [{damage: 1}, {damage: much}]", "guns[1].damage: \"much\" is not a valid int"},
      {"maxSpede: 3", "maxSpede: unknown setting; known settings: maxSpeed, turns"},
      {"MaxSpeed: 3", "MaxSpeed: unknown setting"},
      {"maxSpeed:", "maxSpeed: the value is missing"},
      {"guns: {}", "guns: expected a list, not a mapping"},
      {"muzzle: {x: 1, y: 2}", "a vector must"},
      {"muzzle: {x: 1, y: 2, z: up}", "z of a vector is not a number"},
  };
  for (auto [text, expected] : cases) {
    EXPECT_THAT(MessageOf([&] { yaml->FromText(text, ClassOf<Tank>()); }), testing::HasSubstr(expected)) << text;
  }
}

TEST_F(Documents, KeysAreWrittenLikeTheNamesOfFields) {
  Tank tank;
  tank.MaxSpeed = 0.5f;
  tank.Name = "null";  // the text "null", not an empty value
  tank.Guns.resize(1);
  tank.Muzzle = {1.5f, -2, 0.25f};
  // ToText writes names as the fields have them, such as MaxSpeed, which FromText refuses as
  // unknown; so the text is read back as a plain document.
  auto document = Parse(yaml->ToText(tank));
  EXPECT_EQ(document->GetValue<float>("MaxSpeed"), 0.5f);
  EXPECT_EQ(document->GetString("Name"), "null");
  EXPECT_EQ(document->GetNodes("Guns")[0]->GetString("Damage"), "1");
  EXPECT_TRUE(document->GetValue<Vector3>("Muzzle").Equals(tank.Muzzle));
}

TEST(Vector3Codec, WritesThreeFloats) {
  ProtocolBuffer buffer;
  Vector3Codec().Encode(buffer, Vector3(1.5f, -2, 1e30f));
  EXPECT_EQ(buffer.Stream.Length(), 12u);
  buffer.Rewind();
  EXPECT_TRUE(Vector3Codec().Decode(buffer).Equals({1.5f, -2, 1e30f}));
}

TEST_F(Documents, MergeKeyByKey) {
  auto document = Parse("text: old\nlist: [1, 2]\nmap: {a: 1, b: 1}\nkept: 5");
  // Texts are replaced, lists appended and mappings merged key by key, and an empty value leaves
  // the old one: kept remains 5.
  document->Merge(*Parse("text: new\nlist: [3]\nmap: {b: 2, c: 2}\nkept:"));
  EXPECT_EQ(document->GetString("text"), "new");
  EXPECT_EQ(document->GetListOf<int>("list"), (std::vector{1, 2, 3}));
  EXPECT_EQ(document->Get("map")->Keys(), (std::vector<std::string>{"a", "b", "c"}));
  EXPECT_EQ(document->Get("map")->GetString("b"), "2");
  EXPECT_EQ(document->GetString("kept"), "5");
  EXPECT_THROW(document->Merge(*Parse("map: text")), ConfigMergeException);
}

TEST_F(Documents, TheLatestConverterIsUsed) {
  // Claims only int, which makes the cast in Read valid. It ignores the text 5, so the result
  // shows which converter was asked.
  struct Fixed : IYamlTypeConverter {
    explicit Fixed(int value) : Value(value) {}
    bool Accepts(const std::type_info& type) const override { return type == typeid(int); }
    void Read(const ConfigValue&, void* value) override { *static_cast<int*>(value) = Value; }
    ConfigValue Write(const void*) override { return {}; }
    int Value;
  };
  yaml->RegisterTypeConverter(std::make_shared<Fixed>(1));
  yaml->RegisterTypeConverter(std::make_shared<Fixed>(2));
  EXPECT_EQ(Parse("a: 5")->GetValue<int>("a"), 2);
}
