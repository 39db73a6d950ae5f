// What the sample of cached downloads fetches.
#include "engine/io/Files.h"
#include "server/web/WebCall.h"

WEB_PAGE(SamplePicture) {
    std::string bytes;
    engine::ReadFile(engine::GetFolders().builtIn + "/sprites/devtools/sample_picture.png", bytes);
    return bytes;
}
