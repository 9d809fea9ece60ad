#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "platform/core/hash128.h"

namespace game {

struct IWebDownload;

/// Asks for a download. Its entity hears of the end, and has a WebDownloadComponent until then.
struct WebRequestComponent : PlainComponent {
  std::string Url;
  Hash128 VersionHash;  // of what can be cached
  std::uint32_t Crc = 0;
  bool UseCache = true;
  bool Silent = false;  // a failure is only logged
  FIELDS(PlainComponent, Url, VersionHash, Crc, UseCache, Silent)

  WebRequestComponent() = default;
  WebRequestComponent(std::string url, Hash128 version, std::uint32_t crc)
      : Url(std::move(url)), VersionHash(version), Crc(crc) {}
};

struct WebDownloadComponent : PlainComponent {
  std::shared_ptr<IWebDownload> Download;
  bool Silent = false;
};

/// Sent in every frame until somebody has taken the bytes and says so with WebDownloadTakenEvent.
struct WebDownloadSucceededEvent : EcsEvent {};
struct WebDownloadTakenEvent : EcsEvent {};
struct WebDownloadFailedEvent : EcsEvent {};
struct WebDownloadInterruptedEvent : EcsEvent {};  // it broke off on the way

}  // namespace game
