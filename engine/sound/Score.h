// Sounds and short pieces of music written as text, see docs/content.md.
//
//   tempo 90
//   voice soft decay 0.8 release 0.4
//   C4 E4 G4 C5+E5:2
#pragma once
#include "engine/sound/SoundClip.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Score {
public:
    explicit Score(std::string_view text);
    Samples Play() const; // never clipped: the loudest moment is at the piece's level

    double length = 0;               // seconds
    std::vector<std::string> errors; // "line: what is wrong"; such a line is skipped

private:
    enum class Wave { Sine, Soft, Triangle, Square, Saw, Noise };
    struct Voice {
        Wave wave = Wave::Sine;
        float volume = 1, attack = 0.005f, decay = 0, sustain = 0, release = 0.05f, beat = 1, low = 0;
    };
    struct Note {
        int voice;
        double start, length; // beats, later seconds
        float from, to;       // pitch in Hz; 0 for silence
    };
    void ReadVoice(const std::vector<std::string>& words);
    void ReadNotes(const std::vector<std::string>& words);
    void ReadNote(std::string_view word);
    void Sound(const Note& note, std::vector<float>& mix) const;

    std::vector<Voice> voices_;
    std::vector<Note> notes_;
    double at_ = 0; // where the current voice's next note begins, in beats
    double tempo_ = 60, loop_ = 0, echoAfter_ = 0;
    float echo_ = 0, level_ = 0.6f;
};

} // namespace engine
