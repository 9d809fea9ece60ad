#pragma once

#include "content/assets/asset_request.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// In a banner's address they stand for the user's id, level, name and language.
inline constexpr std::array<std::string_view, 4> BannerPlaceholders{"{id}", "{level}", "{name}", "{language}"};

struct BannerData {
  std::int64_t PublishedAt = 0;  // ticks
  std::string Title;
  std::string ImageUrl, ImageKey, TextKey;  // keys name assets, and count before the address
  std::string LinkUrl;
  bool FitInside = false;
  std::string ClickUrl, ClickAction;  // the action is a link within the game, and counts before the address
  std::int32_t Section = 0;
  RECORD(PublishedAt, Title, ImageUrl, ImageKey, TextKey, LinkUrl, FitInside, ClickUrl, ClickAction, Section)
};

/// Makes an entity a banner.
struct BannerHolder : PlainComponent, SharedMarker {
  BannerData Data;
  FIELDS(PlainComponent, Data)
  std::int32_t ShownCount = 0;
};
struct BannerFrontQuotaMarker : PlainComponent, SharedMarker {};  // it gives way to those that were seen less often
struct BannerChangedEvent : EcsEvent, SharedMarker {};            // from the server, after a change of the data

/// The asset that a text key names.
struct BannerText : DataAsset {
  std::string Text;
  FIELDS(DataAsset, Text)
};

// What was loaded for a banner.
struct BannerTextureComponent : LoadedAssetComponent {};
struct BannerTextComponent : LoadedAssetComponent {};

// To a banner.
struct BannerStateQuery : EcsEvent {
  std::int32_t State = 0;  // not 0: it is not shown
};
struct BannerClickQuery : EcsEvent {
  bool IsHandled = false;
};
struct BannerActionEvent : EcsEvent {
  std::string Action;
};

}  // namespace game
