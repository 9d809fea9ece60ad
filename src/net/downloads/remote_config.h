#pragma once

#include "services/boot/load_step.h"

namespace game {

struct RemoteConfigEmptyEvent : EcsEvent {};        // the answer was empty
struct RemoteConfigInterruptedEvent : EcsEvent {};  // the transfer broke off half-way
struct RemoteConfigRequestEvent : EcsEvent {};      // no answer, or a refusal
struct RemoteConfigUnreadableEvent : EcsEvent {};   // the archive is damaged, or a document in it

/// Fetches an archive of further configuration and adds what the game came without.
class RemoteConfigStep : public LoadStep {
 public:
  static inline Injected<IConfigProvider> ConfigProvider;

  std::string BuildUrl(std::string_view base) const;  // base/endpoint tag/tags in order/file

 protected:
  void Run() override;

 private:
  Routine LoadRoutine();
  void Finish(const std::string& url);
};

}  // namespace game
