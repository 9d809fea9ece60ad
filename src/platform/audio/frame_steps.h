#pragma once

namespace platform {

void AdvanceAudio(double seconds);  // advances the audio clock, stops sources at their end, and runs sound filters
void RunFilms(double seconds);      // prepares videos, then advances those that play

}  // namespace platform
