#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "platform/core/hash128.h"

namespace game {

struct IWebDownload;

/// Requests a download. The entity gets a WebDownloadComponent until the download ends, and an event with the result.
struct WebRequestComponent : PlainComponent {
  std::string Url;
  Hash128 VersionHash;  // identifies the version in the cache
  std::uint32_t Crc = 0;
  bool UseCache = true;
  bool Silent = false;  // a failure is only logged, without an event
  FIELDS(PlainComponent, Url, VersionHash, Crc, UseCache, Silent)

  WebRequestComponent() = default;
  WebRequestComponent(std::string url, Hash128 version, std::uint32_t crc)
      : Url(std::move(url)), VersionHash(version), Crc(crc) {}
};

struct WebDownloadComponent : PlainComponent {
  std::shared_ptr<IWebDownload> Download;
  bool Silent = false;
};

/// Repeated in every frame until a handler has used the data and sends WebDownloadTakenEvent.
struct WebDownloadSucceededEvent : EcsEvent {};
struct WebDownloadTakenEvent : EcsEvent {};
struct WebDownloadFailedEvent : EcsEvent {};
struct WebDownloadInterruptedEvent : EcsEvent {};  // a part of the data was received

}  // namespace game
