#pragma once

#include "framework/framework.h"

namespace game {

/// Describes the newest build for this platform. content/config/README.md explains how to publish a build.
struct BuildInfo : Described {
  std::string Version;
  std::string PackageUrl;      // a gzipped tar archive of the installation
  std::string ExecutableName;  // without a suffix such as .exe
  std::string PackageDigest;   // SHA-256
  std::string Signature;
  FIELDS(Described, Version, PackageUrl, ExecutableName, PackageDigest, Signature)

  static std::shared_ptr<BuildInfo>& Current();  // null until the information is loaded

  std::string SignedText() const { return Version + "\n" + ExecutableName + "\n" + PackageDigest; }
  /// Throws if `bytes` is not the package that the owner of the public key has signed.
  void VerifyPackage(std::span<const std::uint8_t> bytes, std::string_view publicKey) const;

  void ReadXml(std::string_view document);
  std::string WriteXml() const;
};

}  // namespace game
