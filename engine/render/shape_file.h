#pragma once

#include "engine/render/shape.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// A file of `assets/shapes`. Each line is a shape: kind, position, size, color and options. A `|` starts a comment.
///
///     sphere  0 .58 -.5   1.2 1.0 1.42   red   g .9   | the cabin
///
/// Options: `r` rotation (pitch, yaw, roll), `b` bevel, `g` gloss, `e` glow, `m` also adds a mirrored copy on the other side, `n`
/// number of copies and the step between them. Other lines:
///
///     part NAME x y z            starts a movable part at its hinge; the shapes that follow are relative to it
///     part NAME x y z mirror TWIN  also adds its mirror image as TWIN
///     wheels FILE x y z x y z    two pairs of wheels, front and back; a second line of this kind adds two more pairs
///     put FILE x y z             another model
///     like FILE                  includes all lines of another file
///     color NAME #RRGGBB         defines a color for this file; all others are in palette.txt
///
/// A scale may follow the position of a pair of wheels (`x1.2`) or of another model (`1.2`).
///
/// The first definition of a color counts. So to replace a color of another file, define it before the line that includes that file.
/// `paint` and the darker `paint2` are set by the code that shows the model.
struct ShapeFile {
    struct Part {
        std::string name; ///< the first part is called "body"
        Vec3 hinge;
        std::vector<Shape> shapes; ///< measured from the hinge
    };
    struct Placed {
        std::string name, file;
        Vec3 position;
        float scale = 1;
        bool isTurned = false; ///< rotated by 180 degrees, as wheels on the left are
    };
    std::vector<Part> parts;
    std::vector<Placed> placed;

    /// Errors are logged with file and line, and only that line is skipped. Returns no parts if there is no such file.
    static ShapeFile Read(const std::string& name, const std::optional<Color>& paint = {});
    /// Like `Read`, but parses the given text instead of a file; `name` is for error messages.
    static ShapeFile Parse(const std::string& name, std::string_view text, const std::optional<Color>& paint = {});
    /// The shapes of all parts at rest.
    std::vector<Shape> Shapes() const;

    /// Returns a color of the palette; empty if it has none of that name.
    static std::optional<Color> PaletteColor(std::string_view name);
};
