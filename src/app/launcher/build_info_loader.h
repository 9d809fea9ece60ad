#pragma once

#include "framework/needs/config.h"
#include "services/boot/load_step.h"

namespace game {

/// Downloads the information about the newest build.
class BuildInfoLoader : public LoadStep {
 public:
  static inline Injected<IYamlService> Deserializer;
  void Update() override;

 protected:
  void Run() override { Begin(); }

 private:
  void Begin();
  void Read();
  void FailDownload(const std::string& error);
};

}  // namespace game
