#pragma once

#include <memory>

#include "platform/core/ref.h"

namespace platform {

class Texture;
struct Picture;

/// Returns the picture of a texture for the batches of a DrawList. Null if the texture is missing or white, and so
/// changes nothing.
std::shared_ptr<const Picture> PictureOf(const Ref<Texture>& texture);
/// Returns the picture of a mirror that waves blur: half the width and height, updated in every third frame.
std::shared_ptr<const Picture> MirrorPictureOf(const Ref<Texture>& texture);

}  // namespace platform
