/*
 * Puts banners on a board and follows them from their data to the picture, texts, rotation and
 * clicks the player gets. The fixture starts the banner, download and asset delivery systems, and
 * its Banner helper adds one entity and lets half a second pass so that downloads can finish.
 * Pictures come either from scripted web answers or from asset components that a test attaches by
 * hand. Changes to existing data count once a BannerChangedEvent is sent.
 */
#include "menus/store/banners.h"

#include "menus/store/banner_views.h"
#include "model/items/item_components.h"
#include "platform/core/checksum.h"
#include "platform/graphics/texture.h"
#include "support/expected_errors.h"
#include "support/screen_test.h"
#include "ui/looks/entity_picture.h"

using namespace game;
using testing::ElementsAre;

namespace {

std::string Png(int width = 4, int height = 2) {
  const std::vector<std::uint8_t> file = New<Texture2D>(width, height)->EncodeToPng();
  return {file.begin(), file.end()};
}

/// Returns a gzip file that contains the text in one uncompressed block.
std::string Gzipped(const std::string& text) {
  // Copies the leading bytes of the value as they lie in memory, so it needs a little-endian
  // machine. The size picks how many low bytes are kept.
  auto little = [](std::uint32_t value, int size) { return std::string(reinterpret_cast<const char*>(&value), size); };
  const auto size = static_cast<std::uint32_t>(text.size());
  const std::uint32_t sum = Crc32({reinterpret_cast<const std::uint8_t*>(text.data()), text.size()});
  // The literal's length is given because it contains zero bytes, which would otherwise end the
  // string. The block stores its length and the complement in two bytes each, so the text must
  // stay below 65,536 bytes. The checksum and the length of the text close the file.
  return std::string("\x1f\x8b\x08\0\0\0\0\0\0\x03\x01", 11) + little(size, 2) + little(~size, 2) + text +
         little(sum, 4) + little(size, 4);
}

class Banners : public test::ScreenTest {
 protected:
  Banners() : ScreenTest({"BannerSystem", "WebDownloadSystem", "AssetDeliverySystem"}) {}

  IEntity& Banner(BannerData data) {
    IEntity& banner = World.Entity("banner");
    Give<BannerHolder>(banner, data);
    World.Run(0.5f);
    return banner;
  }
  // Requires that the banner has its view, so it can't be used for one that no section took in.
  // The result is null while no picture is shown.
  static Ref<Texture> PictureOf(IEntity& banner) {
    return banner.GetComponentOf<BannerView>().Picture->ImageObject->GetComponent<RawImage>()->Texture();
  }

  Ref<BannerBoard> Board = Add(&BannerBoard::Build);
};

}  // namespace

TEST_F(Banners, EachPictureIsDownloadedOnce) {
  Web().Answer("*/plain.png", {.Body = Png()});
  Web().Answer("*/packed.png", {.Headers = {{"Content-Encoding", "gzip"}}, .Body = Gzipped(Png())});
  IEntity& first = Banner({.ImageUrl = "https://example.com/plain.png", .FitInside = true});
  // The default test picture is 4 by 2, hence the ratio of 2.
  EXPECT_EQ(first.GetComponentOf<BannerView>().Picture->Fitter->AspectRatio(), 2);
  EXPECT_EQ(first.GetComponentOf<BannerView>().Picture->CurrentColor().A, 1);
  EXPECT_EQ(PictureOf(Banner({.ImageUrl = "https://example.com/plain.png"})), PictureOf(first));
  EXPECT_EQ(PictureOf(Banner({.ImageUrl = "https://example.com/packed.png"}))->Width(), 4);
  // The key wins over the address: this banner makes the one asset request counted below and no
  // download. The next one is left out because its address is a local file.
  Banner({.ImageUrl = "https://example.com/unasked.png", .ImageKey = "News"});
  Banner({.ImageUrl = "file:///tmp/plain.png"});
  // Three banners with web pictures make two requests, because the first two share an address and
  // its texture.
  EXPECT_EQ(Web().Requests().size(), 2u);
  EXPECT_EQ(World.Count("OwnedAssetRequest"), 1);
}

TEST_F(Banners, InvalidPicturesAreNotShown) {
  Web().Answer("*", {.Headers = {{"Content-Encoding", "gzip"}}, .Body = "rubbish"});
  test::ExpectErrors(3);
  EXPECT_FALSE(PictureOf(Banner({.ImageUrl = "https://example.com/a.png"})));
  Web().Answer("*", {.Body = Png(2001, 2000)});
  EXPECT_FALSE(PictureOf(Banner({.ImageUrl = "https://example.com/a.png"}))) << "the picture is too large";
  EXPECT_FALSE(Banner({.Title = "Nowhere", .Section = 3}).HasComponentOf<BannerView>());
  // The address is the same as before, so an earlier failure must not be remembered.
  Web().Answer("*", {.Body = Png()});
  EXPECT_TRUE(PictureOf(Banner({.ImageUrl = "https://example.com/a.png"})));
}

TEST_F(Banners, BannersTakeTurnsUnlessTheFirstIsHeld) {
  // The time counts ticks of 100 nanoseconds from the year 1, which makes the first value the
  // start of 2001. The largest possible value lies beyond the calendar's range, so the date text
  // stays empty.
  IEntity &first = Banner({.PublishedAt = 631139040000000000, .Title = "One"}),
          &second = Banner({.PublishedAt = INT64_MAX, .Title = "Two"});
  EXPECT_EQ(TextOf("Texts/Title") + " " + TextOf("Texts/Date"), "One 01/01/2001");
  EXPECT_FALSE(Shown("Events"));
  World.Run(10);
  EXPECT_EQ(TextOf("Texts/Title") + TextOf("Texts/Date"), "Two") << "the date is invalid";
  EXPECT_EQ(second.GetComponentOf<ViewCounter>().Count, 1);

  // Ten seconds were enough for a turn above; a held banner must stay for twenty.
  second.GetComponentOf<BannerView>().GetComponent<BannerHold>()->IsHeld = true;
  World.Run(20);
  EXPECT_EQ(TextOf("Texts/Title"), "Two");
  // The mouse press moves on to the other banner although the hold is still set.
  PressMouse(1);
  World.Run(0.6f);
  EXPECT_EQ(TextOf("Texts/Title"), "One");

  Give<BannerFrontQuotaMarker>(first);
  IEntity& third = Banner({.Title = "Three"});
  EXPECT_EQ(TextOf("Texts/Title"), "Three") << "this banner was shown less often";
  // One of the two is on show at this moment, so the board has to fall back to the banner that is
  // left.
  for (IEntity* gone : {&third, &first}) World.Engine().DeleteEntity(*gone);
  World.Run(0.1f);
  EXPECT_EQ(TextOf("Texts/Title"), "Two");
}

TEST_F(Banners, SectionKeepsTheHeightOfItsHighestBanner) {
  Banner({.Title = "Two\nlines"});
  Banner({.Title = "One line"});
  const auto height = [&] { return Board->Sections[0]->GetComponent<LayoutElement>()->PreferredHeight(); };
  // Measured while the two-line banner is on show. The shorter one must not shrink the section, or
  // the content around it would jump at each turn.
  const float highest = height();
  World.Run(10);
  EXPECT_EQ(TextOf("Texts/Title"), "One line");
  EXPECT_EQ(height(), highest);
}

TEST_F(Banners, AssetsAreShownAndRequestedAgainAfterAChange) {
  IEntity& banner = Banner({.Title = "One", .ImageKey = "Picture", .TextKey = "Words"});
  const auto text = New<BannerText>();
  text->Text = "Hello";
  const auto picture = New<Texture2D>(4, 2);
  // Attaching the component by hand takes the place of a delivered asset.
  Give<BannerTextureComponent>(banner, "", Ref<platform::Object>(picture));
  Give<BannerTextComponent>(banner, "", Ref<platform::Object>(text));
  EXPECT_EQ(PictureOf(banner), Ref<Texture>(picture));
  EXPECT_EQ(TextOf("Texts/Title") + " " + TextOf("Texts/Text"), "One Hello");

  // Counts are compared with earlier ones because the requests for the picture and the text are
  // still there.
  const int before = World.Count("OwnedAssetRequest");
  Give<PictureKeyComponent>(banner, "Badge");
  EXPECT_EQ(World.Count("OwnedAssetRequest"), before + 1);
  test::ExpectErrors(1);
  Give<LoadedPictureComponent>(banner, "words", Ref<platform::Object>(text));
  EXPECT_FALSE(Shown("Banner (copy)/Badge")) << "the asset is not a picture";
  banner.RemoveComponentOf<LoadedPictureComponent>();
  Give<LoadedPictureComponent>(banner, "", Ref<platform::Object>(picture));
  EXPECT_EQ(banner.GetComponentOf<BannerView>().RawPicture->Texture(), Ref<Texture>(picture));

  Board->GetGameObject()->SetActive(false);
  const int asked = World.Count("OwnedAssetRequest");
  // The change comes while the board is inactive, so it has to be caught up on when the board
  // returns. It then asks for three assets again: the image key, the text key and the picture key.
  // The old text is gone until its asset arrives.
  Send<BannerChangedEvent>(banner);
  Board->GetGameObject()->SetActive(true);
  World.Run(0.1f);
  EXPECT_EQ(World.Count("OwnedAssetRequest"), asked + 3);
  EXPECT_EQ(TextOf("Texts/Text"), "(not shown)");
}

TEST_F(Banners, ChangedBannerShowsOnlyItsNewAssets) {
  IEntity& banner = Banner({.ImageKey = "Old", .TextKey = "Old"});
  BannerData& data = banner.GetComponentOf<BannerHolder>().Data;
  // The requests for the old keys are still open, so late answers to them will arrive along with
  // the new ones.
  data.ImageKey = data.TextKey = "New";
  Send<BannerChangedEvent>(banner);
  // The requests are answered in their order.
  std::vector<std::shared_ptr<IEntity>> requests;
  // The entities are gathered first, because answering a request may change the set of nodes
  // during the walk.
  for (auto& request : IEngine::NodesOfType<NodeWith<AssetOwnerComponent>>())
    requests.push_back(request.Entity->Share());
  for (const auto& request : requests) {
    const std::string& key = request->GetComponentOf<AssetRequestComponent>().Reference->Name;
    const auto text = New<BannerText>();
    text->Text = key;
    const bool isText = request->GetComponentOf<AssetOwnerComponent>().ComponentType == &ClassOf<BannerTextComponent>();
    // The width tells the answers apart: 2 for the old key, 8 for the new one.
    const Ref<platform::Object> picture = New<Texture2D>(key == "Old" ? 2 : 8, 2);
    Give<LoadedAssetComponent>(*request, key, isText ? Ref<platform::Object>(text) : picture);
  }
  EXPECT_EQ(PictureOf(banner)->Width(), 8);
  EXPECT_EQ(TextOf("Texts/Text"), "New");
}

TEST_F(Banners, LastBannerCanBeClickedAfterAnInterruptedSlide) {
  IEntity& first = Banner({.Title = "One"});
  Banner({.Title = "Two"});
  const Ref<BannerCarousel> carousel = Shown("News/Section0")->GetComponent<BannerCarousel>();
  // Steps frame by frame to stop in the middle of a slide. The limit ends the loop if no slide
  // ever starts.
  for (int frame = 0; frame < 1000 && !carousel->Sliding; ++frame) World.Frame();
  ASSERT_TRUE(carousel->Sliding);
  // Removes a banner that takes part in the slide. The slide has to end at once, since it would
  // otherwise go on without its second banner.
  World.Engine().DeleteEntity(first);
  World.Run(0.1f);
  EXPECT_FALSE(carousel->Sliding || carousel->SlideBehaviour->Enabled());
  EXPECT_EQ(TextOf("Texts/Title"), "Two");
}

TEST_F(Banners, OnlyWebAddressesAreOpenedAndNamesAreEncoded) {
  IEntity& user = SignIn();
  Give<LevelComponent>(user, 3);
  user.GetComponentOf<NameTextComponent>().Text = "a&b=ü";
  IEntity& banner = Banner({.Title = "News"});
  BannerData& data = banner.GetComponentOf<BannerHolder>().Data;
  // The first address is opened with its placeholders filled in, the local file is not opened, and
  // an action goes before the address and is sent as a link event.
  const std::pair<const char*, const char*> clicks[] = {
      {"https://example.com/?l={level}&n={name}", ""}, {"file:///etc/passwd", ""}, {"https://example.com/", "store"}};
  for (const auto& [url, action] : clicks) {
    std::tie(data.ClickUrl, data.ClickAction) = std::pair(url, action);
    Send<BannerChangedEvent>(banner);
    Click("Banner (copy)");
  }
  // The new data has no click address, so the click falls back to the link address.
  data = {.Title = "News", .LinkUrl = "https://example.com/more"};
  Send<BannerChangedEvent>(banner);
  Click("Banner (copy)");
  EXPECT_THAT(OpenedAddresses(), ElementsAre("https://example.com/?l=3&n=a%26b%3D%C3%BC", "https://example.com/more"));
  EXPECT_EQ(World.Count("TextLinkEvent"), 1);
}
