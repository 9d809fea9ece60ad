/*
 * Checks how icons on a canvas get their sprites from sets that are loaded in order from bundles.
 * A test first calls UseSets, which registers the sets and makes the canvas, then Show for an
 * icon, and then runs frames until Shown returns a sprite. The variant and the registry are shared
 * by pointer, so a test can still change them afterwards. The last test does without bundles and
 * works directly on a set, a switcher and a fitter.
 */
#include "content/pictures/named_sprite_switcher.h"
#include "content/pictures/number_icons.h"
#include "content/pictures/sprite_by_key_image.h"
#include "content/pictures/sprite_set.h"
#include "content_world.h"
#include "extras/content/pictures/sprite_cover_fitter.h"
#include "platform/animation/animator.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/canvas.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"

using namespace game;
using testing::ElementsAre;

namespace {

Ref<Sprite> NewSprite(float width = 1, float height = 1) {
  return Sprite::Create(Texture2D::White(), {0, 0, width, height}, {0, 0});
}

/// Has three bundles with a set of sprites each: "asset First, SpriteSet, Sprites, hull gun".
struct Sprites : ContentWorld {
  Sprites() {
    AssetBundle::RegisterMaker("Sprites", [](const AssetBundle::Source& source) -> Ref<Object> {
      // A null result stands for a bundle whose asset can't be made.
      if (source.Argument == "damaged") return nullptr;
      auto set = New<SpriteSet>();
      std::istringstream names(source.Argument);
      for (std::string name; names >> name;) set->Entries.push_back({name, NewSprite()});
      // Has to follow the filling of the entries, since it builds the lookup by name from them.
      set->OnLoaded();
      return set;
    });
  }
  // Registers one bundle per string and lists it in the variant. The strings hold sprite names
  // separated by spaces, so {"hull", "gun gun"} gives set0 with one entry and set1 with two of the
  // same name. Must run before Show, which needs the canvas.
  void UseSets(const std::vector<std::string>& sets) {
    for (auto& set : sets) {
      // The number is the count of sets so far, so it has to be read before the new reference is
      // added.
      const std::string name = "set" + std::to_string(variant->SpriteSets.size());
      server.Add(name, "asset " + name + ", SpriteSet, Sprites, " + set);
      variant->SpriteSets.push_back(std::make_shared<AssetReference>(name));
    }
    Open();
    atlas->Variants = {variant};
    canvas = GameObject::Create("canvas", [&](GameObject& object) {
      object.AddComponent<Canvas>();
      object.AddComponent<CanvasScalerBootstrap>()->Registry = atlas;
    });
  }
  Ref<SpriteByKeyImage> Show(const std::string& key) {
    Ref<SpriteByKeyImage> icon;
    canvas->Child(key, [&](GameObject& object) {
      object.AddComponent<Image>();
      icon = object.AddComponent<SpriteByKeyImage>();
      icon->Key = key;
    });
    return icon;
  }
  // A disabled image counts as showing nothing, even if a sprite is still assigned to it.
  static Ref<Sprite> Shown(const Ref<SpriteByKeyImage>& icon) {
    auto image = icon->GetComponent<Image>();
    return image->Enabled() ? image->Sprite() : Ref<Sprite>();
  }

  std::shared_ptr<SpriteAtlasVariant> variant = std::make_shared<SpriteAtlasVariant>();
  Ref<SpriteAtlasRegistry> atlas = New<SpriteAtlasRegistry>();
  Ref<GameObject> canvas;
};

}  // namespace

TEST_F(Sprites, SetsAreLoadedUntilEveryImageHasItsSprite) {
  UseSets({"hull", "gun gun", "track"});
  auto gun = Show("gun"), alsoGun = Show("gun"), unknown = Show("");
  EXPECT_FALSE(Shown(gun));
  ASSERT_TRUE(Until([&] { return Shown(gun); }));
  EXPECT_TRUE(Shown(alsoGun));
  // Gives a needless request for the third set the time to happen before the requests are
  // compared.
  runtime.Advance(0.5f, 0.1f);
  EXPECT_THAT(server.Requested(), ElementsAre("set0", "set1"));  // no image needs a sprite of the third set
  EXPECT_TRUE(Shown(Show("hull")));                              // without waiting
  EXPECT_FALSE(Shown(unknown));

  // A key that the first two sets lack makes the third one load. It isn't there either, so the
  // icon stays without a picture.
  unknown->SetKey("nothing");
  ASSERT_TRUE(Until([&] { return variant->SpriteSets[2]->Asset(); }));
  EXPECT_FALSE(Shown(unknown));
  EXPECT_TRUE(unknown->SetKey("track"));
  EXPECT_TRUE(Shown(unknown));
  // SetKey returned true for the change to this key; setting it again changes nothing and returns
  // false.
  EXPECT_FALSE(unknown->SetKey("track"));
  unknown->SetKey("nothing");
  EXPECT_FALSE(Shown(unknown)) << "not the picture of the key before";
  unknown->SetKey("");
  // Asks the image itself, not Shown: an empty key has to remove the sprite, and a disabled image
  // would not prove that.
  EXPECT_FALSE(unknown->GetComponent<Image>()->Sprite());
}

TEST_F(Sprites, SetsAfterADamagedSetAreStillLoaded) {
  UseSets({"damaged", "gun"});
  auto gun = Show("gun");
  EXPECT_TRUE(Until([&] { return Shown(gun); }));
  // The damaged set accounts for the one error; the search goes on with the next set.
  test::ExpectErrors(1);
}

TEST_F(Sprites, HiddenAndMovedImagesGetNoSprite) {
  UseSets({"hull gun"});
  auto gone = Show("gun"), inactive = Show("gun"), moved = Show("gun"), hull = Show("hull");
  // The icon dies while it waits for its sprite, which must not keep the others from getting
  // theirs.
  Object::DestroyImmediate(gone->GetGameObject());
  inactive->GetGameObject()->SetActive(false);
  moved->GetTransform()->SetParent(nullptr);  // images outside a canvas get no sprites
  ASSERT_TRUE(Until([&] { return Shown(hull); }));
  EXPECT_FALSE(inactive->GetComponent<Image>()->Sprite());
  EXPECT_FALSE(Shown(moved));
  // The set is loaded by now, so the icon gets its sprite as soon as it is back under the canvas,
  // with no frame in between. The same holds for the activation below.
  moved->GetTransform()->SetParent(canvas->GetTransform());
  EXPECT_TRUE(Shown(moved));
  inactive->GetGameObject()->SetActive(true);
  EXPECT_TRUE(Shown(inactive));
}

TEST_F(Sprites, SpritesCanBeReplacedByName) {
  UseSets({"lamp night-lamp"});
  // Maps the name asked for to the name to show instead: the key "lamp" now finds "night-lamp".
  SpriteSetRegistry::SetCurrent(
      std::make_shared<SpriteSetRegistry::Map>(SpriteSetRegistry::Map{{"lamp", "night-lamp"}}));
  auto lamp = Show("lamp");
  ASSERT_TRUE(Until([&] { return Shown(lamp); }));
  auto set = variant->SpriteSets[0]->Asset();
  EXPECT_EQ(Shown(lamp), Cast<SpriteSet>(*set).Find("night-lamp"));
  // The map is static state and has to be taken away again. An icon made after that finds the
  // sprite of its own key.
  SpriteSetRegistry::SetCurrent(nullptr);
  EXPECT_EQ(Shown(Show("lamp")), Cast<SpriteSet>(*set).Find("lamp"));
}

TEST_F(Sprites, SpriteIsChosenByNameOrNumber) {
  UseSets({"hull gun track"});
  auto icon = Show("hull");
  icon->Keys = {"hull", "gun", "track", "gun"};
  icon->Names = {"1", "2", "3", "2"};
  ASSERT_TRUE(Until([&] { return Shown(icon); }));
  // Index 3 has the name "2", and the first entry of that name is at 1. The selection therefore
  // ends at 1, with the same key "gun".
  icon->SetByIndex(3);
  EXPECT_EQ(icon->Key, "gun");
  EXPECT_EQ(icon->SelectedIndex, 1);
  // The name is already chosen, so nothing changes and the result is false.
  EXPECT_FALSE(icon->SetByName("2"));
  EXPECT_THROW(icon->SetByName("4"), MissingSpriteNameError);
  EXPECT_THROW(icon->SetByIndex(4), IndexError);
  // Neither of the two failed choices has touched the key.
  EXPECT_EQ(icon->Key, "gun");
  // Numbers are matched with the names "1" to "3", and those outside end at the nearest. So 4
  // gives "track", although the fourth key is "gun", and the extremes of the type must not
  // overflow.
  for (auto [number, key] :
       {std::pair{std::int64_t{2}, "gun"}, {4, "track"}, {INT64_MIN, "hull"}, {INT64_MAX, "track"}}) {
    ShowNumberIcon(*icon, number);
    EXPECT_EQ(icon->Key, key) << number;
  }
  icon->SelectedIndex = 2;
  icon->ApplySelected();
  EXPECT_EQ(icon->Key, "track");
  // Counts the entries, including the repeated one.
  EXPECT_EQ(icon->VariantCount(), 4);
}

TEST_F(Sprites, VariantFitsTheHeightOfTheScreen) {
  UseSets({"hull"});
  auto medium = std::make_shared<SpriteAtlasVariant>(), large = std::make_shared<SpriteAtlasVariant>();
  medium->MinHeight = 720;
  medium->ScalePercent = 150;
  large->MinHeight = 1080;
  server.Add("large", "asset Large, SpriteSet, Sprites, hull");
  variant->MinHeight = 400;
  atlas->Variants = {variant, medium, large};
  auto scale = canvas->GetComponent<Canvas>();
  // Each case is height, index of the variant, scale. The height must be greater than MinHeight:
  // 1080 still takes the variant from 720, and 1081 the one from 1080. At 400 none fits, and the
  // variant of the case before is still current.
  const std::tuple<int, int, float> cases[] = {
      {1080, 1, 1.5f}, {1081, 2, 1}, {500, 0, 1}, {721, 1, 1.5f}, {400, 1, 1.5f}};
  for (auto [height, chosen, factor] : cases) {
    Resize(1000, height);
    runtime.Frame(0.1f);
    runtime.Frame(0.1f);
    EXPECT_EQ(atlas->CurrentVariant, chosen) << height;
    EXPECT_FLOAT_EQ(scale->ScaleFactor, factor);
    // The pixels per unit shrink as the scale grows: 150 percent gives a factor of 1.5 and 100 /
    // 1.5, about 66.7.
    EXPECT_FLOAT_EQ(scale->ReferencePixelsPerUnit, 100 / factor);
  }
  // The variant for a height of 1000 would give 1.5, but 1000 / 500 makes 2.
  canvas->AddComponent<CanvasScaler>()->ReferenceResolution = {500, 500};
  Resize(1000, 1000);
  runtime.Frame(0.1f);
  runtime.Frame(0.1f);
  EXPECT_EQ(scale->ScaleFactor, 2) << "a scaler has the last word";
}

TEST(SpriteViews, SwitcherShowsANamedSpriteAndFitterKeepsItsProportions) {
  Runtime runtime;
  Ref<Image> image;
  auto object = GameObject::Create("area", [&](GameObject& area) {
    area.AddComponent<RectTransform>()->SetSizeDelta({200, 100});
    area.Child("image", [&](GameObject& child) { image = child.AddComponent<Image>(); });
  });
  auto set = New<SpriteSet>();
  set->Entries = {{"wide", NewSprite(4, 1)}, {"", NewSprite()}, {"wide", NewSprite(3, 1)}, {"tall", NewSprite(1, 1)}};
  set->OnLoaded();
  // Of two entries with one name the later wins, and the entry without a name is left out, so four
  // entries give two names.
  EXPECT_EQ(set->Find("wide"), set->Entries[2].Sprite);
  EXPECT_EQ(set->ByName.size(), 2u);
  // A name without a sprite is not stored, so the entries written back are just "wide" and "tall".
  set->ByName["gone"].Name = "gone";
  set->PrepareToStore();
  EXPECT_EQ(set->Entries.size(), 2u);

  auto switcher = object->AddComponent<NamedSpriteSwitcher>();
  switcher->Source = set;
  switcher->Target = image;
  auto fitter = object->AddComponent<SpriteCoverFitter>();
  fitter->Image = image;
  // The image has no sprite yet, and fitting must cope with that.
  fitter->Fit();
  // The area is 200 by 100 and has to be covered. A sprite of 3:1 at height 100 is 300 wide, which
  // is enough; one of 1:1 needs the full width and becomes 200 high. An unknown name leaves the
  // picture and its size as they were.
  const std::pair<const char*, Vector2> cases[] = {{"wide", {300, 100}}, {"tall", {200, 200}}, {"unknown", {200, 200}}};
  for (auto& [name, size] : cases) {
    switcher->SetSpriteByName(name);
    fitter->Fit();
    EXPECT_EQ(image->GetRectTransform()->SizeDelta(), size) << name;
  }
}
