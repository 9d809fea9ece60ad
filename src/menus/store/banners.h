#pragma once

#include "content/assets/asset_request.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Placeholders in a banner's address for the user's id, level, name and language.
inline constexpr std::array<std::string_view, 4> BannerPlaceholders{"{id}", "{level}", "{name}", "{language}"};

struct BannerData {
  std::int64_t PublishedAt = 0;  // in ticks of 100 ns
  std::string Title;
  std::string ImageUrl, ImageKey, TextKey;  // ImageKey names an asset, and has priority over ImageUrl
  std::string LinkUrl;                      // opened by a click if there is no ClickUrl
  bool FitInside = false;
  std::string ClickUrl, ClickAction;  // ClickAction is a link within the game, and has priority over ClickUrl
  std::int32_t Section = 0;
  RECORD(PublishedAt, Title, ImageUrl, ImageKey, TextKey, LinkUrl, FitInside, ClickUrl, ClickAction, Section)
};

/// Makes an entity a banner.
struct BannerHolder : PlainComponent, SharedMarker {
  BannerData Data;
  FIELDS(PlainComponent, Data)
  std::int32_t ShownCount = 0;
};
// On a banner in front: a new banner that was shown less often takes its place.
struct BannerFrontQuotaMarker : PlainComponent, SharedMarker {};
struct BannerChangedEvent : EcsEvent, SharedMarker {};  // from the server, after a change of BannerData

/// The asset that BannerData::TextKey names.
struct BannerText : DataAsset {
  std::string Text;
  FIELDS(DataAsset, Text)
};

// On a banner: the loaded assets for its ImageKey and TextKey.
struct BannerTextureComponent : LoadedAssetComponent {};
struct BannerTextComponent : LoadedAssetComponent {};

// Sent to a banner.
struct BannerStateQuery : EcsEvent {
  std::int32_t State = 0;  // 0 if the banner can be shown
};
struct BannerClickQuery : EcsEvent {
  bool IsHandled = false;
};
struct BannerActionEvent : EcsEvent {
  std::string Action;
};

}  // namespace game
