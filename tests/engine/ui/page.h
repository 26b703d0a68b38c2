#pragma once

#include "engine/input/input.h"
#include "engine/scene/scene_reader.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

/// A headless scene with a canvas that holds the widgets given in XML.
struct Page : Play {
    explicit Page(const std::string& widgets) {
        Show(widgets);
        Frames();
    }
    ~Page() { Templates::Clear(); }

    SceneObject& Show(const std::string& widgets, int order = 0) {
        auto root = SceneReader::ReadTemplateText("<Canvas id='Canvas' order='" + std::to_string(order) + "'>" + widgets + "</Canvas>", "test");
        return Templates::Copy(Templates::Put("test/canvas", std::move(root)));
    }
    Widget& operator[](std::string_view name) { return Find<Widget>(name); }
    /// The widget's left, bottom, width and height on the canvas.
    Rect Place(std::string_view name) {
        const Widget& widget = (*this)[name];
        const Vec2 corner = widget.CanvasTransform() * Vec2{};
        return {std::round(corner.x), std::round(corner.y), std::round(widget.Width()), std::round(widget.Height())};
    }
    void Down(std::string_view name) { Input::TouchDown((*this)[name].Center()); }
    void Up() { Input::TouchUp(); }
    void Drag(Vec2 from, Vec2 offset) {
        Input::TouchDown(from);
        for (int i = 1; i <= 10; ++i) {
            Frames();
            Input::TouchMove(from + offset * (float(i) / 10));
        }
        Input::TouchUp();
        Frames(2);
    }
};

inline std::ostream& operator<<(std::ostream& out, const Rect& rect) {
    return out << rect.x << ',' << rect.y << ' ' << rect.width << 'x' << rect.height;
}
inline std::ostream& operator<<(std::ostream& out, Vec2 v) { return out << v.x << ',' << v.y; }
