// For tests that expect to be denied a file, also when root runs them.
#pragma once
#include <string>
#include <unistd.h>

// Root may read and write every file, whatever its permissions. So while a NotRoot exists, a process that runs as root
// runs as the user "nobody" instead.
class NotRoot {
public:
    explicit NotRoot(const std::string& folder)
        : isPossible(::geteuid() != 0 || (::seteuid(65534) == 0 && ::euidaccess(folder.c_str(), X_OK) == 0)) {}
    ~NotRoot() { [[maybe_unused]] const int back = ::seteuid(::getuid()); }

    // False if the test can't be done, since nobody but root can open the files in `folder`: some containers have no
    // other user, and nobody else may enter root's home.
    const bool isPossible;
};
