#include "engine/io/StandardStreams.h"

#include <fcntl.h>
#include <unistd.h>

namespace engine {

void HoldStandardStreams() {
    int file = 0;
    while (file >= 0 && file <= STDERR_FILENO) file = ::open("/dev/null", O_RDWR);
    if (file >= 0) ::close(file);
}

} // namespace engine
