/*
 * Checks a downloaded package against the signed description of the newest build, and keeps the
 * current description in one shared slot. Current returns a reference to that slot, so a loader
 * publishes a description by assigning to it, and a reader must expect null before that.
 */
#include "app/launcher/build_info.h"

#include "services/crypto/signature.h"
#include "services/files/xml.h"

namespace game {

REGISTER(BuildInfo);

static PerRun<std::shared_ptr<BuildInfo>> current;

std::shared_ptr<BuildInfo>& BuildInfo::Current() { return current; }

void BuildInfo::VerifyPackage(std::span<const std::uint8_t> bytes, std::string_view publicKey) const {
  // The signature covers the digest, so this check comes first: only a signed digest can tie the
  // bytes to the owner of the key.
  if (!IsSignedBy(publicKey, SignedText(), Signature)) {
    throw InvalidOperationError("the package of version " + Version + " is not signed by the publisher of this game");
  }
  // Capital letters in the published digest are accepted, because it is lower-cased before the
  // comparison.
  if (std::string digest = Sha256(bytes); digest != ToLower(PackageDigest)) {
    throw InvalidOperationError(FormatText("the package of version {0} is damaged: its digest is {1}, not {2}", Version,
                                           digest, PackageDigest));
  }
}

void BuildInfo::ReadXml(std::string_view document) {
  XmlElement root = XmlElement::Parse(document);
  Version = root.TextOf("Version");
  PackageUrl = root.TextOf("PackageUrl");
  ExecutableName = root.TextOf("ExecutableName");
}

std::string BuildInfo::WriteXml() const {
  XmlElement root{.Name = "BuildInfo"};
  root.Children = {{.Name = "Version", .Text = Version},
                   {.Name = "PackageUrl", .Text = PackageUrl},
                   {.Name = "ExecutableName", .Text = ExecutableName}};
  return root.ToText();
}

}  // namespace game
