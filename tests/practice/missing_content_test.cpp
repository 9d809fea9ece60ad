// Reports items, options and screens without a text in English or German.

#include <gmock/gmock.h>

#include "app/game_run.h"
#include "content/pictures/sprite_by_key_image.h"
#include "platform/core/pattern.h"
#include "platform/machine/files.h"
#include "platform/ui/image.h"
#include "practice/practice_items.h"
#include "practice/practice_stock.h"
#include "practice/practice_words.h"
#include "ui/building/ui_tree.h"

namespace game {
namespace {

using Names = std::vector<std::string>;

// Reads the two localization files of the practice content and compares them with the table of
// practice items and the captions of the menu. The tests for texts and pictures collect what they
// miss in one list and expect it to be empty at the end, so a single run names all gaps. Tests
// that need pictures or captions start a game on a practice machine and wait for the home screen
// first. A line that does not have the expected form of key and text is skipped, so its key counts
// as absent.
std::map<std::string, std::string> TextsOf(std::string_view file) {
  static const TextPattern entry(R"re(^(\S+): \{text: "?(.*?)"?\}\s*(#.*)?$)re");
  std::map<std::string, std::string> texts;
  for (const std::string& line : File::ReadAllLines(test::PracticeMachine::Content() / "config/localization" / file)) {
    // A key that appears twice keeps its last text. An empty text is stored as well, so contains()
    // alone does not notice it.
    if (const auto found = entry.Find(line)) texts[found->Groups[1]] = found->Groups[2];
  }
  return texts;
}

struct MissingContent : testing::Test {
  std::map<std::string, std::string> english = TextsOf("config.yml"), german = TextsOf("config_de.yml");
  Names missing;
};

TEST_F(MissingContent, EveryTextIsTranslatedToGerman) {
  // With a pattern that matches nothing the loop would have nothing to check, and the test would
  // pass.
  ASSERT_GT(english.size(), 900);
  for (const auto& [key, text] : english) {
    // Only the key is compared: an empty German text passes here, and a key that only the German
    // file has is not reported.
    if (!german.contains(key)) missing.push_back(key);
  }
  EXPECT_THAT(missing, testing::IsEmpty()) << "in config_de.yml";
}

TEST_F(MissingContent, TextsWithACommaAreQuoted) {
  // The first character after "text: " must not be a quote. The line a: {text: Yes, sir} is
  // reported as a, while a: {text: "Yes, sir"} does not match.
  static const TextPattern cut(R"re(^(\S+): \{text: [^"][^"]*,)re");  // YAML ends an unquoted text at its comma
  for (const char* file : {"config.yml", "config_de.yml"}) {
    for (const std::string& line :
         File::ReadAllLines(test::PracticeMachine::Content() / "config/localization" / file)) {
      if (const auto found = cut.Find(line)) missing.push_back(found->Groups[1]);
    }
  }
  EXPECT_THAT(missing, testing::IsEmpty());
}

TEST_F(MissingContent, EveryItemHasEnglishAndGermanTexts) {
  const auto check = [&](const PracticeItem& item, const char* what, std::string_view text) {
    const std::string place = FormatText("{0} {1}: {2}", item.Id, item.Name, what);
    // An empty text is reported once, without a second entry for German.
    if (text.empty()) return missing.push_back(place);
    if (!PracticeWords::HasGerman(text)) missing.push_back(place + " in German");
  };
  for (const PracticeItem& item : PracticeItem::All()) {
    const bool isModule = item.Kind == PracticeItem::Module;
    const bool isDescribed = isModule || item.Kind == PracticeItem::Boost || item.Kind == PracticeItem::Container;
    check(item, "Name", item.Name);
    // Items of other kinds may go without a description, but one that exists needs its German
    // text, too.
    if (isDescribed || *item.About) check(item, "About", item.About);
    if (isModule) check(item, "Bonus", item.Bonus);
    if (!item.IsActive()) continue;
    const std::string hint = std::string("hudSlot.") + item.Icon;
    // The index operator adds an empty text for an unknown key, so absent and empty texts are
    // reported alike.
    if (english[hint].empty() || german[hint].empty()) missing.push_back(FormatText("{0}: {1}", item.Name, hint));
  }
  EXPECT_THAT(missing, testing::IsEmpty());
}

TEST(PracticeItemIds, AreUnique) {
  std::map<EntityId, std::string> users;
  const auto take = [&](EntityId id, const char* name) {
    // When the id is taken, emplace keeps the first user, whose name the message then shows.
    const auto [user, isFree] = users.emplace(id, name);
    EXPECT_TRUE(isFree) << name << " and " << user->second << " both use the id " << id;
  };
  take(PracticeStock::FirstVehicle, "The first vehicle");
  take(PracticeStock::FirstVehicle + 1, "The second vehicle");
  take(PracticeStock::Coins, "Coins");
  take(PracticeStock::Gift, "The gift");
  take(PracticeStock::GiftTaken, "The taken gift");
  for (const PracticeItem& item : PracticeItem::All()) {
    take(item.Id, item.Name);
    take(PracticeStock::OwnedOf(item.Id), item.Name);
    if (item.Kind == PracticeItem::Module) take(PracticeStock::DataOf(item.Id), item.Name);
  }
}

struct MissingContentInGame : MissingContent {
  MissingContentInGame() {
    run.Await([&] { return run.Shown("Home/Play") != nullptr; });
  }
  // The machine must be declared before the run, which holds a reference to it and is destroyed
  // first.
  test::PracticeMachine machine;
  test::GameRun run{machine};
};

TEST_F(MissingContentInGame, EveryItemHasAPicture) {
  std::vector<Ref<SpriteByKeyImage>> pictures;
  const Ref<GameObject> row = Ui::Child(*run.Shown("Home"), "Pictures", [&](GameObject& row) {
    const auto add = [&](const PracticeItem& item, const std::string& key) {
      Ui::Child(row, item.Name, [&](GameObject& object) {
        // The image belongs on the same object as the key, because hasPicture looks for it there.
        object.AddComponent<Image>();
        pictures.push_back(object.AddComponent<SpriteByKeyImage>());
        pictures.back()->Key = key;
      });
    };
    for (const PracticeItem& item : PracticeItem::All()) {
      add(item, item.Icon);
      if (item.IsActive()) add(item, item.Icon);
      // The display of a battle finds the names of hulls and guns by their numbers.
      if (item.Kind == PracticeItem::Hull || item.Kind == PracticeItem::Weapon) add(item, ToText(item.Id));
    }
  });
  const auto hasPicture = [](const Ref<SpriteByKeyImage>& picture) {
    return picture->GetComponent<Image>()->Sprite() != nullptr;
  };
  // The wait is limited, so a picture that never arrives ends up in the list below instead of
  // blocking the test.
  run.Until([&] { return std::ranges::all_of(pictures, hasPicture); }, 300);
  for (const Ref<SpriteByKeyImage>& picture : pictures) {
    if (!hasPicture(picture)) missing.push_back(FormatText("{0}: {1}", picture->Name(), picture->Key));
  }
  Object::Destroy(row);
  EXPECT_THAT(missing, testing::IsEmpty());
}

/// Checks the captions of all screens of the menu, with every option of the settings.
TEST_F(MissingContentInGame, EveryCaptionHasAText) {
  const auto captions = Object::FindObjectsOfType<Caption>(true);
  EXPECT_GT(captions.size(), 300);
  for (const auto& caption : captions) {
    // German is not checked here, since EveryTextIsTranslatedToGerman covers the keys of
    // config.yml.
    if (!english.contains(caption->Key.Key)) missing.push_back(caption->Key.Key);
  }
  EXPECT_THAT(missing, testing::IsEmpty()) << "in config.yml";
}

}  // namespace
}  // namespace game
