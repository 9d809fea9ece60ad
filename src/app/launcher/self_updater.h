#pragma once

#include <filesystem>

#include "framework/injected.h"

namespace platform {
class Slider;
}

namespace game {

class IConfigProvider;
class IEngineService;
class WebDownload;

/// Downloads the newest build, unpacks it to a temporary folder, and lets it replace the installation.
class SelfUpdater : public Behaviour {
 public:
  static inline Injected<IEngineService> EngineService;
  static inline Injected<IConfigProvider> ConfigProvider;  // has the public key for packages
  static constexpr std::string_view KeyPath = "updates";

  void Init(std::string version, std::string packageUrl, std::string executableName);
  void Start() override { Begin(); }
  void Update() override;
  FIELDS(Behaviour)

 private:
  void Begin();
  Routine BeginRoutine(float delay);
  Routine QuitAfter(float seconds, int newBuild);
  void ShowProgress(float share);
  void OnDownloaded();
  void Unpack();
  void MakeUnpackFolder();
  void LaunchNewBuild();
  void LogError(std::string_view message, std::exception_ptr error = nullptr);
  void SendFailure(const std::filesystem::path& readOnlyFolder = {});

  std::string version, packageUrl, executableName;
  std::filesystem::path unpackFolder;
  Ref<Slider> progress;
  std::shared_ptr<WebDownload> download;
};

}  // namespace game
