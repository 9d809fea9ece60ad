#pragma once

// Includes all headers of audio: sources, mixers, filters and videos.

#include "platform/audio/audio_mixer.h"
#include "platform/audio/audio_settings.h"
#include "platform/audio/audio_source.h"
#include "platform/audio/sound_filter.h"
#include "platform/audio/video_player.h"
