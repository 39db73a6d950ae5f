#pragma once

namespace engine {

// Must be called first in a program. Some launchers start it without standard streams; whatever it opens next, such as
// the connection to the display, would take their place and receive the log.
void HoldStandardStreams();

} // namespace engine
