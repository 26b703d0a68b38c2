#include "engine/render/shape_file.h"

#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

#include <algorithm>
#include <array>
#include <map>

namespace {
using Colors = std::map<std::string, Color, std::less<>>;

constexpr float Smallest = 0.001f, Largest = 200; // units; limits for the size of a shape
constexpr float Farthest = 2000;                  // limit for any number in a file: units or degrees

/// The words of one line, read from left to right.
class Line {
public:
    explicit Line(std::string_view text) {
        text = text.substr(0, text.find('|'));
        while (!(text = Trim(text)).empty()) {
            const auto end = text.find_first_of(" \t");
            _words.push_back(text.substr(0, end));
            text = end == std::string_view::npos ? std::string_view{} : text.substr(end);
        }
    }
    bool IsEmpty() const { return _next >= _words.size(); }
    std::string_view Word() {
        if (IsEmpty()) throw std::runtime_error("the line ends too early");
        return _words[_next++];
    }
    bool Takes(std::string_view word) {
        if (IsEmpty() || _words[_next] != word) return false;
        ++_next;
        return true;
    }
    float Number() { return Number(Word()); }
    /// Reads a scale such as "x1.2"; returns 1 if the next word isn't one.
    float Scale() { return !IsEmpty() && _words[_next].starts_with('x') ? Number(Word().substr(1)) : 1; }
    Vec3 Vector() {
        const float x = Number(), y = Number(), z = Number();
        return {x, y, z};
    }
    /// Reads three numbers in one word: "0,90,0".
    Vec3 Triple() {
        std::string_view word = Word();
        if (std::ranges::count(word, ',') != 2) throw std::runtime_error("\"" + std::string(word) + "\" isn't three numbers");
        float n[3];
        for (float& number : n) number = Number(TakeBefore(word, ','));
        return {n[0], n[1], n[2]};
    }
    void End() const {
        if (!IsEmpty()) throw std::runtime_error("\"" + std::string(_words[_next]) + "\" means nothing here");
    }

private:
    static float Number(std::string_view word) {
        std::string text(word); // adds the 0 that may be missing before the point, as in ".5" and "-.5"
        if (text.starts_with('.')) text = "0" + text;
        if (text.starts_with("-.")) text = "-0" + text.substr(1);
        const auto number = ParseFloat(text);
        if (!number || std::abs(*number) > Farthest) throw std::runtime_error("\"" + std::string(word) + "\" is no number that makes sense");
        return *number;
    }
    std::vector<std::string_view> _words;
    size_t _next = 0;
};

/// Calls `work` with each line that isn't empty; exceptions are logged with the line's number.
template<class Work> void ForEachLine(const std::string& file, std::string_view text, Work work) {
    for (int number = 1; !text.empty(); ++number) {
        Line line(TakeBefore(text, '\n'));
        if (line.IsEmpty()) continue;
        try {
            work(line);
        } catch (const std::exception& error) {
            Log::Error("shapes/{}.txt:{}: {}", file, number, error.what());
        }
    }
}

std::optional<std::string> TextOf(const std::string& name) {
    auto text = Files::Read(Files::Assets() / "shapes" / (name + ".txt"));
    if (!text) Log::Error("There is no shape file \"{}\"", name);
    return text;
}

const Colors& Palette() {
    static const Colors palette = [] {
        Colors colors;
        ForEachLine("palette", TextOf("palette").value_or(""), [&](Line& line) {
            while (!line.IsEmpty()) {
                const std::string name(line.Word());
                Color color;
                if (!ParseValue(color, line.Word())) throw std::runtime_error("\"" + name + "\" has no color");
                colors[name] = color;
            }
        });
        return colors;
    }();
    return palette;
}

Shape Mirrored(Shape shape) {
    shape.position.x = -shape.position.x;
    shape.rotation = {shape.rotation.x, -shape.rotation.y, -shape.rotation.z, shape.rotation.w};
    return shape;
}

class Reader {
public:
    Reader(ShapeFile& into, const std::optional<Color>& paint) : _into(into) {
        if (paint) _colors["paint"] = *paint;
    }

    void Read(const std::string& name, std::string_view text) {
        ForEachLine(name, text, [&](Line& line) {
            const std::string_view word = line.Word();
            if (word == "part") AddPart(line);
            else if (word == "wheels") AddWheels(line);
            else if (word == "put") AddOther(line);
            else if (word == "like") Include(line);
            else if (word == "color") {
                std::string color(line.Word());
                _colors.emplace(std::move(color), ColorOf(line.Word()));
            } else AddShape(word, line);
            line.End();
        });
    }

    void MakeTwins() {
        for (const auto& [part, twin] : _twins) {
            ShapeFile::Part image{twin, _into.parts[part].hinge, {}};
            image.hinge.x = -image.hinge.x;
            for (const Shape& shape : _into.parts[part].shapes) image.shapes.push_back(Mirrored(shape));
            _into.parts.push_back(std::move(image));
        }
    }

private:
    void AddPart(Line& line) {
        ShapeFile::Part part{std::string(line.Word()), line.Vector(), {}};
        if (line.Takes("mirror")) _twins.emplace_back(_into.parts.size(), line.Word());
        _into.parts.push_back(std::move(part));
    }

    void AddWheels(Line& line) {
        const std::string wheel(line.Word());
        const bool isFirst = std::ranges::find(_into.placed, "wheel_front_r", &ShapeFile::Placed::name) == _into.placed.end();
        for (const char* pair : isFirst ? std::array{"front", "back"} : std::array{"third", "fourth"}) {
            const Vec3 position = line.Vector();
            const float scale = line.Scale();
            _into.placed.push_back({std::string("wheel_") + pair + "_r", wheel, position, scale, false});
            _into.placed.push_back({std::string("wheel_") + pair + "_l", wheel, {-position.x, position.y, position.z}, scale, true});
        }
    }

    void AddOther(Line& line) {
        const std::string other(line.Word());
        const Vec3 position = line.Vector();
        _into.placed.push_back({other, other, position, line.IsEmpty() ? 1 : line.Number(), false});
    }

    void Include(Line& line) {
        constexpr int Most = 50;
        const std::string name(line.Word());
        if (++_included > Most + 1) return; // logs the error below only once
        if (_included > Most) throw std::runtime_error("\"" + name + "\" is like itself, or like too many");
        if (const auto text = TextOf(name)) Read(name, *text);
    }

    void AddShape(std::string_view kind, Line& line) {
        static constexpr std::pair<std::string_view, Shape::Kind> kinds[] = {
            {"box", Shape::Kind::Box},       {"wedge", Shape::Kind::Wedge},     {"cylinder", Shape::Kind::Cylinder}, {"cone", Shape::Kind::Cone},
            {"sphere", Shape::Kind::Sphere}, {"capsule", Shape::Kind::Capsule}, {"rock", Shape::Kind::Rock}};
        const auto known = std::ranges::find(kinds, kind, &std::pair<std::string_view, Shape::Kind>::first);
        if (known == std::end(kinds)) throw std::runtime_error("there is no shape \"" + std::string(kind) + "\"");
        Shape shape;
        shape.kind = known->second;
        shape.position = line.Vector();
        shape.size = line.Vector();
        for (const float size : {shape.size.x, shape.size.y, shape.size.z})
            if (size < Smallest || size > Largest) throw std::runtime_error("a size of " + ToText(size) + " makes no sense");
        shape.color = ColorOf(line.Word());
        Vec3 step;
        bool hasMirror = false;
        int copies = 1;
        while (!line.IsEmpty()) {
            if (line.Takes("r")) shape.rotation = Quat::Euler(line.Triple());
            else if (line.Takes("b")) shape.bevel = line.Number();
            else if (line.Takes("g")) shape.gloss = line.Number();
            else if (line.Takes("e")) shape.glow = line.Number();
            else if (line.Takes("m")) hasMirror = true;
            else if (line.Takes("n")) {
                copies = int(std::clamp(line.Number(), 1.0f, 100.0f));
                step = line.Triple();
            } else line.End();
        }
        for (int i = 0; i < copies; ++i) {
            _into.parts.back().shapes.push_back(shape);
            if (hasMirror) _into.parts.back().shapes.push_back(Mirrored(shape));
            shape.position += step;
        }
    }

    Color ColorOf(std::string_view name) const {
        if (const auto found = _colors.find(name); found != _colors.end()) return found->second;
        if (const auto paint = _colors.find("paint"); name == "paint2" && paint != _colors.end()) {
            const Color& light = paint->second;
            return {light.r * 0.7f, light.g * 0.7f, light.b * 0.7f, 1};
        }
        if (const auto known = ShapeFile::PaletteColor(name)) return *known;
        Color read;
        if (ParseValue(read, name)) return read;
        throw std::runtime_error("there is no color \"" + std::string(name) + "\"");
    }

    ShapeFile& _into;
    Colors _colors;
    std::vector<std::pair<size_t, std::string>> _twins;
    int _included = 0;
};
}

ShapeFile ShapeFile::Read(const std::string& name, const std::optional<Color>& paint) {
    const auto text = TextOf(name);
    return text ? Parse(name, *text, paint) : ShapeFile{};
}

ShapeFile ShapeFile::Parse(const std::string& name, std::string_view text, const std::optional<Color>& paint) {
    ShapeFile file;
    file.parts.push_back({"body", {}, {}});
    Reader reader(file, paint);
    reader.Read(name, text);
    reader.MakeTwins();
    return file;
}

std::vector<Shape> ShapeFile::Shapes() const {
    std::vector<Shape> shapes;
    for (const Part& part : parts)
        for (Shape shape : part.shapes) {
            shape.position += part.hinge;
            shapes.push_back(shape);
        }
    return shapes;
}

std::optional<Color> ShapeFile::PaletteColor(std::string_view name) {
    const auto found = Palette().find(name);
    return found == Palette().end() ? std::nullopt : std::optional(found->second);
}
