#pragma once

#include "services/boot/load_step.h"

namespace game {

struct RemoteConfigEmptyEvent : EcsEvent {};        // the answer was empty
struct RemoteConfigInterruptedEvent : EcsEvent {};  // the download was interrupted
struct RemoteConfigRequestEvent : EcsEvent {};      // no answer, or an error code
struct RemoteConfigUnreadableEvent : EcsEvent {};   // the archive or one of its documents is damaged

/// Downloads an archive with more configuration, and merges it into the installed configuration.
class RemoteConfigStep : public LoadStep {
 public:
  static inline Injected<IConfigProvider> ConfigProvider;

  std::string BuildUrl(std::string_view base) const;  // base/endpoint tag/sorted tags/config.tar.gz

 protected:
  void Run() override;

 private:
  Routine LoadRoutine();
  void Finish(const std::string& url);
};

}  // namespace game
