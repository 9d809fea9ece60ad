#pragma once

#include <memory>

#include "platform/core/ref.h"

namespace platform {

class Texture;
struct Picture;

/// What a texture shows, for the batches of a DrawList. None where it changes nothing: it is missing, or
/// white.
std::shared_ptr<const Picture> PictureOf(const Ref<Texture>& texture);
/// That of a mirror, where the waves blur it: of half the width and height, and new in every third frame.
std::shared_ptr<const Picture> MirrorPictureOf(const Ref<Texture>& texture);

}  // namespace platform
