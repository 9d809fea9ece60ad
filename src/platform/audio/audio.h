#pragma once

// Sources on a clock of their own, mixers, filters, and film.

#include "platform/audio/audio_mixer.h"
#include "platform/audio/audio_settings.h"
#include "platform/audio/audio_source.h"
#include "platform/audio/sound_filter.h"
#include "platform/audio/video_player.h"
