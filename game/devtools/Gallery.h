// Makes the gallery react: what is typed, chosen, dragged and clicked there changes its stage and its line of news.
#pragma once
#include "game/Common.h"

namespace engine {
class Button;
class FigureRenderer;
} // namespace engine

class Gallery : public Component {
public:
    void Start() override;

private:
    template <class T> T& Find(std::string_view name) const;
    void Say(const std::string& news) const;
    void SetUpStage();
    void SetUpControls();
    void SetUpButton(engine::Button& button);
    void Play(const char* animation); // plays it once, then the chosen animation again

    Ref<engine::FigureRenderer> hero_;
    std::string move_;
};
