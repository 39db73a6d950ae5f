// Redefines the calls in which the driver does real work, so that they can be timed on their way to it. Calls that only
// set a state count as the game's own time, as does half of each look at the clock.
#include "bench/OwnTime.h"

#include <GLES3/gl3.h>
#include <ctime>
#include <dlfcn.h>

static double inDriver = 0;

static double Read(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

static double ThreadTime() { return Read(CLOCK_THREAD_CPUTIME_ID); }
double ProcessorTime() { return Read(CLOCK_PROCESS_CPUTIME_ID); }
double OwnTime() { return ThreadTime() - inDriver; }

#define DRIVER(name, parameters, ...)                                                                                  \
    void name parameters {                                                                                             \
        static const auto real = reinterpret_cast<decltype(&name)>(dlsym(RTLD_NEXT, #name));                           \
        const double start = ThreadTime();                                                                             \
        real(__VA_ARGS__);                                                                                             \
        inDriver += ThreadTime() - start;                                                                              \
    }

DRIVER(glFinish, ())
DRIVER(glClear, (GLbitfield what), what)
DRIVER(glCompileShader, (GLuint shader), shader)
DRIVER(glLinkProgram, (GLuint program), program)
DRIVER(glBindFramebuffer, (GLenum target, GLuint name), target, name)
DRIVER(glDeleteTextures, (GLsizei count, const GLuint* names), count, names)
DRIVER(glBufferData, (GLenum target, GLsizeiptr size, const void* data, GLenum use), target, size, data, use)
DRIVER(glDrawElements, (GLenum mode, GLsizei count, GLenum type, const void* first), mode, count, type, first)
DRIVER(glDrawElementsInstanced, (GLenum mode, GLsizei count, GLenum type, const void* first, GLsizei copies), mode,
       count, type, first, copies)
DRIVER(glTexStorage2D, (GLenum target, GLsizei levels, GLenum format, GLsizei width, GLsizei height), target, levels,
       format, width, height)
DRIVER(glTexSubImage2D,
       (GLenum target, GLint level, GLint x, GLint y, GLsizei width, GLsizei height, GLenum format, GLenum type,
        const void* pixels),
       target, level, x, y, width, height, format, type, pixels)
