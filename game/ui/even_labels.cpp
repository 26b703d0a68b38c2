#include "game/ui/even_labels.h"

#include "engine/ui/text_widget.h"

#include <algorithm>
#include <cmath>
#include <limits>

COMPONENT(EvenLabels)

void EvenLabels::OnLateFrame() {
    const auto forEach = [this](auto&& work) {
        for (int i = 0; i < GetTransform().ChildCount(); ++i) {
            const SceneObject& button = GetTransform().Child(i).Object();
            const SceneObject* label = button.IsActive() ? button.Find(_label) : nullptr;
            if (auto* text = label ? label->Get<Text>() : nullptr; text && text->Width() > 0) work(*text);
        }
    };
    float fitting = std::numeric_limits<float>::max();
    forEach([&](Text& text) {
        if (_fontSize == 0) _fontSize = text.fontSize;
        fitting = std::min(fitting, text.fontSize * text.Width() / std::max(text.PreferredSize(0).x, 1.0f));
    });
    fitting = std::min(std::floor(fitting), _fontSize);
    forEach([&](Text& text) { text.fontSize = fitting; });
}
