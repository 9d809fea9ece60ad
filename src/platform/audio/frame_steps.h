#pragma once

namespace platform {

void AdvanceAudio(double seconds);  // the audio clock; sources that reached their end stop; sound filters run
void RunFilms(double seconds);      // preparation, then playing films go on

}  // namespace platform
