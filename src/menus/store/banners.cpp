/*
 * Turns banner entities into items on the board and keeps them filled. CreateItem checks the
 * banner's state, picks the section and attaches a new view to the entity, which then matches
 * ItemNode, and ApplyData starts. ApplyData sets the texts and asks for assets or a download;
 * separate handlers fill the view as the results arrive, so their order does not matter. A click
 * first passes a query that can stop it, then leads to an action or an address. A change from the
 * server removes the view and the loaded results, and starts again.
 */
#include "menus/store/banners.h"

#include "content/assets/optional_asset.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/navigation/home_areas.h"
#include "menus/store/banner_views.h"
#include "model/items/item_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "net/downloads/web_request.h"
#include "platform/core/bundle_data.h"
#include "platform/graphics/image_file.h"
#include "platform/graphics/texture.h"
#include "platform/machine/application.h"
#include "platform/machine/files.h"
#include "services/config/language_setting.h"
#include "services/files/archive_reader.h"
#include "services/web/web_download.h"
#include "ui/input/pointer_events.h"
#include "ui/looks/entity_picture.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_requests.h"
#include "ui/menu/screen_state.h"
#include "ui/tutorial/tutorial_overlay.h"

namespace game {

namespace {

constexpr std::string_view GzipHeaderName = "Content-Encoding", GzipHeaderValue = "gzip";

// Works on bytes, so a UTF-8 letter of two bytes becomes two escapes: "a b" gives "a%20b", and "é"
// gives "%C3%A9". The loop variable is unsigned because std::isalnum must not get a negative
// value.
std::string PercentEncoded(std::string_view text) {
  std::string encoded;
  for (unsigned char byte : text) {
    const bool isPlain = byte < 128 && (std::isalnum(byte) || std::string_view("-_.~").find(static_cast<char>(byte)) !=
                                                                  std::string_view::npos);
    encoded += isPlain ? std::string(1, static_cast<char>(byte)) : "%" + FormatNumber(byte, "X2");
  }
  return encoded;
}

/// Shows the server's banners on the board, downloads their pictures, and opens their links.
class BannerSystem : public EntityLookup {
 public:
  struct BannerNode : Node {
    Has<BannerHolder> Holder;
  };
  // Matches a banner only while it has an item on the board. Handlers that must also work without
  // an item take BannerNode or DownloadNode.
  struct ItemNode : BannerNode {
    Has<BannerView> View;
  };
  template <class T>
  struct ItemWith : ItemNode {
    Has<T> Its;
  };
  struct DownloadNode : BannerNode {
    Has<WebDownloadComponent> Result;
  };
  struct BoardNode : Node {
    Has<BannerBoard> Board;
  };
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
    Has<NameTextComponent> Name;
    Has<LevelComponent> Level;
  };

  BannerSystem() {
    On<&BannerSystem::Create>();
    On<&BannerSystem::CreateAll>();
    On<&BannerSystem::Recreate>();
    On<&BannerSystem::Remove>();
    On<&BannerSystem::ClearBoard>();
    On<&BannerSystem::ApplyData>();
    On<&BannerSystem::ShowLoadedPicture>();
    On<&BannerSystem::RequestPicture>();
    On<&BannerSystem::ShowPictureOfItsSize>();
    On<&BannerSystem::ShowLoadedText>();
    On<&BannerSystem::ImageDownloaded>();
    On<&BannerSystem::OpenLink>();
    On<&BannerSystem::FollowAction>();
    On<&BannerSystem::HideWithoutContent>();
    On<&BannerSystem::IgnoreDuringTutorial>();
  }

  void Create(ComponentAddedEvent&, BannerNode& banner, All<BoardNode> board) { CreateItem(banner, *board->Board); }

  // Covers banners that exist before the board does, while Create covers those that come later.
  void CreateAll(ComponentAddedEvent&, BoardNode& board, All<NodeList<BannerNode>> banners) {
    for (BannerNode& banner : banners) CreateItem(banner, *board.Board);
  }

  void Recreate(BannerChangedEvent&, BannerNode& banner, All<Optional<BoardNode>> board) {
    // Removed immediately, because CreateItem below places the new item by its sibling index, and
    // the old item would still count as a child of the section.
    RemoveItem(banner, true);
    // The old results must go before the new item exists: Request skips an asset whose component
    // is present, and the banner would keep its previous picture or text.
    banner.Entity->RemoveComponentIfPresent<BannerTextureComponent>();
    banner.Entity->RemoveComponentIfPresent<BannerTextComponent>();
    banner.Entity->RemoveComponentIfPresent<LoadedPictureComponent>();
    banner.Entity->RemoveComponentIfPresent<WebRequestComponent>();
    EndRequests(*banner.Entity);
    if (board) CreateItem(banner, *board->Board);
  }

  void Remove(ComponentRemovedEvent&, BannerNode& banner) { RemoveItem(banner, false); }

  void ClearBoard(ComponentRemovedEvent&, BoardNode&, All<NodeList<BannerNode>> banners) {
    for (BannerNode& banner : banners) RemoveItem(banner, false);
  }

  // The picture comes from the first source that applies: the asset key, a texture kept from an
  // earlier download, or a new download. The text asset is requested independently of the picture.
  void ApplyData(ComponentAddedEvent&, ItemNode& banner) {
    const BannerData& data = banner.Holder->Data;
    banner.View->TitleLabel->SetContent(data.Title);
    if (!data.LinkUrl.empty()) banner.View->SetLink(data.LinkUrl);
    constexpr std::int64_t Year2001 = 631139040000000000, Year10000 = 3155378976000000000;
    // A time outside these bounds leaves the date label as it is. This includes the default 0.
    if (data.PublishedAt >= Year2001 && data.PublishedAt < Year10000)
      banner.View->DateLabel->SetContent(FormatDate(data.PublishedAt, "d", Culture::Current()));
    if (!data.ImageKey.empty()) {
      Request<BannerTextureComponent>(data.ImageKey, banner);
    } else if (const Ref<Texture2D>* cached = textures.Find(data.ImageUrl)) {
      ShowPicture(banner, *cached);
    } else if (!data.ImageUrl.empty()) {
      Download(data.ImageUrl, *banner.Entity);
    }
    if (!data.TextKey.empty()) Request<BannerTextComponent>(data.TextKey, banner);
  }

  void ShowLoadedPicture(ComponentAddedEvent&, ItemWith<BannerTextureComponent>& banner) {
    if (const auto picture = AssetOf<Texture2D>(*banner.Its)) ShowPicture(banner, picture);
  }
  /// Loads the picture that the server has set for the banner. This picture is shown in its original size.
  void RequestPicture(ComponentAddedEvent&, ItemWith<PictureKeyComponent>& banner) {
    // The loaded picture stays on the entity when the board goes away, so a banner that returns to
    // a new board need not load it again.
    if (!banner.Entity->HasComponentOf<LoadedPictureComponent>()) EntityPicture::Request(*banner.Entity);
  }
  void ShowPictureOfItsSize(ComponentAddedEvent&, ItemWith<LoadedPictureComponent>& banner) {
    if (const auto picture = AssetOf<Texture2D>(*banner.Its)) banner.View->ShowRawTexture(picture);
  }

  void ShowLoadedText(ComponentAddedEvent&, ItemWith<BannerTextComponent>& banner) {
    const auto text = AssetOf<BannerText>(*banner.Its);
    if (!text) return;
    // The prefab hides the text block, so a banner without a text asset takes no room for it.
    banner.View->SetTextShown(true);
    banner.View->TextLabel->SetContent(text->Text);
  }

  // The item is optional because the banner can lose its view during the download. The texture is
  // stored by its address even then, and ApplyData finds it when an item is created again.
  void ImageDownloaded(WebDownloadSucceededEvent&, DownloadNode& banner, Self<Optional<ItemNode>> item) {
    const std::shared_ptr<IWebDownload> download = banner.Result->Download;
    const Ref<Texture2D> texture = TextureFromDownload(*download);
    if (texture) {
      textures[download->Url()] = texture;
      if (item) ShowPicture(*item, texture);
    } else {
      Logger->Format(LogLevel::Error, "Banner picture skipped: the {0} bytes from {1} are not a picture",
                     download->Bytes().size(), download->Url());
    }
    // Sent whether or not the bytes were a picture.
    ScheduleEventOfTypeOnNode<WebDownloadTakenEvent>(banner);
  }

  // The query is sent first and its answer is read right after, so a handler such as
  // IgnoreDuringTutorial can stop the click. After that, ClickAction comes before ClickUrl, and
  // ClickUrl before LinkUrl.
  void OpenLink(PointerClickEvent&, ItemNode& banner, All<UserNode> user) {
    BannerClickQuery click;
    ScheduleEventOnNode(click, banner);
    if (click.IsHandled) return;
    const BannerData& data = banner.Holder->Data;
    Logger->Info("Banner clicked: " + data.Title);
    if (!data.ClickAction.empty()) {
      BannerActionEvent action;
      action.Action = data.ClickAction;
      return ScheduleEventOnNode(action, banner);
    }
    std::string url = data.ClickUrl.empty() ? data.LinkUrl : data.ClickUrl;
    if (url.empty()) return;
    // The values must stay in the order of BannerPlaceholders, since the loop pairs them by index.
    const std::string values[] = {FormatNumber(user->Entity->Id()), FormatNumber(user->Level->Level), user->Name->Text,
                                  LanguageSetting::Current()};
    // Encoding also turns braces into escapes, so a user name like "{language}" is not replaced in
    // the next round. With the id 7 and the name "A B", "?u={id}&n={name}" becomes "?u=7&n=A%20B".
    for (std::size_t i = 0; i < BannerPlaceholders.size(); ++i)
      url = ReplaceAll(url, BannerPlaceholders[i], PercentEncoded(values[i]));
    Application::OpenURL(url);  // opens only web addresses
  }

  // Hands the action to the user's entity as if it were a link in a text. Without a result from a
  // handler, nothing happens.
  void FollowAction(BannerActionEvent& action, BannerNode&, All<UserNode> user) {
    TextLinkEvent link;
    link.Text = action.Action;
    ScheduleEventOnNode(link, *user);
    if (link.Result) link.Result->Schedule();
  }

  // A link alone does not count as content. CreateItem rejects a banner for a state other than 0.
  void HideWithoutContent(BannerStateQuery& query, BannerNode& banner) {
    const BannerData& data = banner.Holder->Data;
    if (data.Title.empty() && data.ImageKey.empty() && data.ImageUrl.empty() && data.TextKey.empty()) query.State = 1;
  }

  void IgnoreDuringTutorial(BannerClickQuery& click) {
    // Combines with the previous value, so a click that another handler has taken stays handled.
    if (const auto tutorial = TutorialOverlay::Instance()) click.IsHandled |= tutorial->IsShown;
  }

 private:
  /// Returns null if the server's key names an asset of another type.
  template <class T>
  Ref<T> AssetOf(const LoadedAssetComponent& loaded) const {
    T* asset = loaded.Asset ? dynamic_cast<T*>(&*loaded.Asset) : nullptr;
    if (!asset) Logger->Error("A banner cannot show the asset " + loaded.Key);
    return Ref<T>(asset);
  }

  std::int32_t QueryState(const BannerNode& banner) {
    BannerStateQuery query;
    ScheduleEventOnNode(query, banner);
    return query.State;
  }

  void CreateItem(BannerNode& banner, const BannerBoard& board) {
    const BannerData& data = banner.Holder->Data;
    if (QueryState(banner) != 0)
      return Logger->Info("Banner not shown because of its state: " + banner.Entity->ToText());
    const Ref<Transform> container = board.ContainerFor(data.Section);
    if (!container)
      return Logger->Format(LogLevel::Error, "The banner \"{0}\" has the unknown section {1}", data.Title,
                            data.Section);
    // Must come before the item is placed: PlaceNewItem reads the counter of the banner in front.
    // An existing counter is kept, so the views survive when the item is created again.
    banner.Entity->AddComponentIfAbsent<ViewCounter>();
    const Ref<BannerView> item = Object::Instantiate(board.BannerPrefab, container);
    // Attaching adds the view to the entity's components, and the handlers for ItemNode depend on
    // that.
    item->GetComponent<EntityBehaviour>()->AttachEntity(*banner.Entity);
    PlaceNewItem(*item->GetTransform(), *banner.Holder);
  }

  // Decides whether a new item waits at the end or goes to the front. The first item of a section
  // is in front anyway and just counts as shown. Otherwise the front banner needs the quota
  // marker. If it has 5 views and the new banner was shown 2 times, the new one goes in front with
  // 3, and the other keeps 4. A new banner shown 7 times stays behind, and its count is lowered to
  // 5.
  static void PlaceNewItem(Transform& item, BannerHolder& holder) {
    if (item.GetSiblingIndex() == 0) return void(++holder.ShownCount);
    // Looked up before the reordering below, after which the first child would be the new item
    // itself.
    const std::shared_ptr<IEntity>& front = item.Parent()->GetChild(0)->GetComponent<EntityBehaviour>()->Entity;
    if (!front || !front->HasComponentOf<BannerFrontQuotaMarker>()) return;
    std::int32_t& views = front->GetComponentOf<ViewCounter>().Count;
    if (holder.ShownCount >= views) return void(holder.ShownCount = views);
    item.SetAsFirstSibling();
    ++holder.ShownCount;
    --views;
  }

  // Does nothing for a banner without an item, so callers need not check. The entity is detached
  // first, because a deferred Destroy leaves the object in place for a while.
  static void RemoveItem(const BannerNode& banner, bool immediate) {
    const Ref<BannerView> item(banner.Entity->TryGetComponentOf<BannerView>());
    if (!item) return;
    item->GetComponent<EntityBehaviour>()->DetachEntity();
    immediate ? Object::DestroyImmediate(item->GetGameObject()) : Object::Destroy(item->GetGameObject());
  }

  /// Ends the requests for the banner's previous assets. The banner keeps the first asset that arrives, which must be
  /// the new one.
  void EndRequests(const IEntity& banner) {
    // Collected first and deleted afterwards, so that the set of nodes does not change while the
    // loop walks through it.
    std::vector<std::shared_ptr<IEntity>> requests;
    for (auto& request : NodesOfType<NodeWith<AssetOwnerComponent>>()) {
      if (request.Its->Owner.get() == &banner) requests.push_back(request.Entity->Share());
    }
    for (const auto& request : requests) DeleteEntity(*request);
  }

  template <class Loaded>
  void Request(const std::string& key, const Node& banner) {
    if (!banner.Entity->HasComponentOf<Loaded>()) OptionalAsset::Request(*banner.Entity, key, ClassOf<Loaded>());
  }

  void Download(const std::string& url, IEntity& banner) const {
    const std::string scheme = ToLower(url.substr(0, 8));
    if (!scheme.starts_with("http://") && scheme != "https://")
      return Logger->Warn("Banner picture skipped, not a web address: " + url);
    if (banner.HasComponentOf<WebDownloadComponent>()) return;
    banner.RemoveComponentIfPresent<WebRequestComponent>();  // left over from a failed download
    banner.AddComponentOf<WebRequestComponent>([&](WebRequestComponent& request) {
      request.Url = url;
      request.UseCache = false;
      request.Silent = true;
    });
  }

  static void ShowPicture(const ItemNode& banner, const Ref<Texture2D>& texture) {
    banner.View->Picture->ShowTexture(texture);
    banner.View->Picture->SetFitInside(banner.Holder->Data.FitInside);
  }

  /// Returns null if the download is not a picture.
  Ref<Texture2D> TextureFromDownload(const IWebDownload& download) const {
    const auto* transfer = dynamic_cast<const WebDownload*>(&download);
    if (!transfer || transfer->ResponseHeader(GzipHeaderName) != GzipHeaderValue)
      return TextureFrom(download.Bytes(), false);
    Logger->Warn("Unpacking the compressed banner picture " + download.Url());
    try {
      return TextureFrom(ArchiveReader::Gunzip(download.Bytes(), 2 * download.Bytes().size()), true);
    } catch (const ArchiveException&) {
      return nullptr;
    }
  }

  /// Returns null if the file is not a picture, or if the picture is too large to keep in memory.
  static Ref<Texture2D> TextureFrom(std::span<const std::uint8_t> file, bool markNonReadable) {
    // A picture of 2500 by 2000 has 5,000,000 pixels and is over the limit.
    constexpr std::size_t mostPixels = 4'000'000;
    const auto image = ReadImage(file, mostPixels);
    if (!image) return nullptr;
    const Ref<Texture2D> texture = New<Texture2D>(image->Width, image->Height, TextureFormat::RGBA32, false);
    texture->SetPixels32(image->Pixels);
    // Apply uploads the pixels set above, so it must come after SetPixels32. A texture marked as
    // non-readable gives up its copy in main memory.
    texture->Apply(true, markNonReadable);
    return texture;
  }

  OrderedMap<std::string, Ref<Texture2D>> textures;  // by address
};
INSTALL("MenuScreensInstaller.Install", 500, BannerSystem);

void BuildBanners(MenuScene& scene) {
  // Urgent is set after Build because the cards belong to the home screen, not to the board. While
  // it is null, HasRoom returns true.
  BannerBoard::Build(HomeScreen::Offers(scene))->Urgent =
      scene.Screen(ScreenState::Home).GetTransform()->Find("Cards")->GetComponent<VerticalLayoutGroup>();
}
MENU_PART(810, BuildBanners);  // below the offers on the home screen

}  // namespace

/// Makes the asset of a bundle's line such as `asset Texts/News, BannerText, BannerText, news.txt`.
static Ref<Object> MakeBannerText(const AssetBundle::Source& source) {
  // Data inside the bundle has priority, and the file on disk is read otherwise. Trimming the text
  // below drops a line break at the end of the file.
  const bool isInside = BundleData::IsIn(source.Argument);
  const std::vector<std::uint8_t> bytes =
      isInside ? BundleData::Read(source.Argument) : File::ReadAllBytes(source.File);
  auto text = New<BannerText>();
  text->Text = Trim(std::string(bytes.begin(), bytes.end()));
  return text;
}
// The comma expression registers the maker while the globals are initialised, and the variable
// exists just to make that happen.
static const bool hasMaker = (AssetBundle::RegisterMaker("BannerText", MakeBannerText), true);

REGISTER(BannerText);
REGISTER(BannerHolder);
REGISTER(BannerFrontQuotaMarker);
REGISTER(BannerChangedEvent);
REGISTER(BannerTextureComponent);
REGISTER(BannerTextComponent);

}  // namespace game
