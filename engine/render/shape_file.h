#pragma once

#include "engine/render/shape.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// What a file of `assets/shapes` says. Each line is a shape:
///
///     sphere  0 .58 -.5   1.2 1.0 1.42   red   g .9      | kind, position, size, colour; what applies; a remark
///
/// What applies: `r` rotation (pitch, yaw, roll), `b` bevel, `g` gloss, `e` glow, `m` a mirrored copy on the other side, `n`
/// copies and the step between them. Other lines:
///
///     part NAME x y z            starts a part that moves, at its hinge; what follows is measured from there
///     part NAME x y z mirror TWIN  makes its mirror image, too
///     wheels FILE x y z x y z    two pairs of wheels; once more for the third and fourth. `x1.2` behind a place: their scale
///     put FILE x y z             another model, with its scale behind it if wanted
///     like FILE                  begins with all that stands in another file
///     color NAME #RRGGBB         a colour of this file; all others stand in palette.txt
///
/// A colour that has been named keeps its value, so whoever says `like` can choose the colours of that file before. `paint`
/// and the darker `paint2` are chosen by whoever shows the model.
struct ShapeFile {
    struct Part {
        std::string name; ///< the first one is "body"
        Vec3 hinge;
        std::vector<Shape> shapes; ///< measured from the hinge
    };
    struct Placed {
        std::string name, file;
        Vec3 position;
        float scale = 1;
        bool isTurned = false; ///< wheels of the left side
    };
    std::vector<Part> parts;
    std::vector<Placed> placed;

    /// Mistakes are logged with file and line, and cost only their line. Without parts when there is no such file.
    static ShapeFile Read(const std::string& name, const std::optional<Color>& paint = {});
    /// The same of lines that stand elsewhere; the name is for complaints.
    static ShapeFile Parse(const std::string& name, std::string_view text, const std::optional<Color>& paint = {});
    /// The shapes of all parts at rest.
    std::vector<Shape> Shapes() const;

    /// A colour of the palette; none when it has no such name.
    static std::optional<Color> PaletteColor(std::string_view name);
};
