#pragma once

#include "framework/framework.h"

namespace game {

/// The newest build for this kind of machine, as its server describes it. content/config/README.md shows how to publish
/// one.
struct BuildInfo : Described {
  std::string Version;
  std::string PackageUrl;      // a gzipped tar archive of the installation
  std::string ExecutableName;  // without the suffixes of platforms
  std::string PackageDigest;   // SHA-256
  std::string Signature;
  FIELDS(Described, Version, PackageUrl, ExecutableName, PackageDigest, Signature)

  static std::shared_ptr<BuildInfo>& Current();  // none until it is loaded

  std::string SignedText() const { return Version + "\n" + ExecutableName + "\n" + PackageDigest; }
  /// Throws unless these bytes are the package, as the owner of the public key has published it.
  void VerifyPackage(std::span<const std::uint8_t> bytes, std::string_view publicKey) const;

  void ReadXml(std::string_view document);
  std::string WriteXml() const;
};

}  // namespace game
