#pragma once

namespace engine {

// The first thing that a program does. Some launchers start it without standard streams; what it opens next, such as
// the connection to the display, would take their place and get the log.
void HoldStandardStreams();

} // namespace engine
