#pragma once

#include "engine/render/mesh_data.h"
#include "engine/render/shape.h"
#include "engine/store/json_document.h"
#include "game/places/place_ground.h"

#include <string>
#include <vector>

/// A place of the levels as it is drawn, mirrored and dressed for one level.
class Layout {
public:
    struct Spot {
        Vec3 position;
        float yaw = 0;
        Quat Rotation() const { return Quat::Euler(0, yaw, 0); }
    };
    struct Box {
        Vec3 position, size;
        float yaw = 0, pitch = 0;
        std::string kind;
        Quat Rotation() const { return Quat::Euler(pitch, yaw, 0); }
        bool CarriesCars() const { return kind == "ramp" || kind == "deck"; }
    };
    struct Prop {
        std::string kind;
        Spot spot;
        float scale = 1;
    };
    /// A painted region: a curve with a width, a closed line or a disc.
    struct Region {
        std::string kind;
        Color color;
        std::vector<Vec3> points; ///< two at least; a closed line ends where it begins
        float half = 0;           ///< half the width of a curve, radius of a disc
        float rough = 0;          ///< how far the edge wanders
        bool isArea = false;      ///< else a curve, or a single point
        bool isGap = false;       ///< interrupts all other kinds
        /// To its edge, positive inside.
        float Distance(Vec3 point) const;
        /// False when it is more than two units away.
        bool Reaches(Vec3 point) const { return point.x >= min.x && point.x <= max.x && point.z >= min.z && point.z <= max.z; }
        Vec3 min, max;
        /// A box round every so many pieces of the line: only those near a point are measured.
        static constexpr size_t Stretch = 16;
        std::vector<Bounds> stretches;
    };
    struct Wall {
        Vec3 from, to; ///< free ground lies to the right of the way
    };
    struct House {
        Vec3 position, size;
        float yaw = 0;
        int color = 0;
    };

    /// The rows of all levels, and the tables they share.
    static const JsonDocument& Tables();

    /// Throws when the row names no such place, or its file is damaged.
    explicit Layout(const JsonDocument& row);
    /// The same of a place whose file is known.
    Layout(const JsonDocument& row, const std::string& text);

    std::vector<Spot> Spots(const char* marker) const { return ReadSpots(_layout.at("markers").value(marker, JsonDocument::array())); }
    Spot Start() const { return ReadSpot(_layout.at("markers").at("start")); }
    /// Deep water: its outline, and where one comes back after a fall.
    struct Pit {
        std::vector<Vec3> outline;
        Spot revive;
    };
    std::vector<Pit> Pits() const;
    /// A lane behind thorns: volumes at its ends, and what lies in it.
    struct SecretLane {
        Spot enter;
        std::vector<Spot> exits, prizes;
        float width = 6;
    };
    SecretLane Secret() const;
    /// Lets cars through its thorns.
    void OpenSecret();
    /// Units to the nearest wall behind which a point lies; 0 where cars drive.
    float BehindWalls(Vec3 point) const;
    /// Whether one sees water there: nothing is painted over it.
    bool IsWater(Vec3 point) const;
    /// Way points of the railway, a ring; most places have none.
    std::vector<Spot> Rails() const { return ReadSpots(_layout.value("rails", JsonDocument::array())); }
    /// A closed line in driving order.
    std::vector<Spot> Route(const std::string& name) const;

    std::string place; ///< a row of places.json that has a ground
    const PlaceGround* look = nullptr;
    float x0, z0, x1, z1; ///< the floor
    std::vector<Region> ground;
    std::vector<Wall> walls;
    std::vector<Box> boxes;
    std::vector<Prop> props;
    std::vector<House> houses;
    std::vector<House> rocks; ///< size: width, height

private:
    Vec3 At(float x, float y, float z) const { return _flip ? Vec3{z, y, x} : Vec3{x, y, z}; }
    float Turn(float yaw) const { return _flip ? 90 - yaw : yaw; }
    Spot ReadSpot(const JsonDocument& row) const;
    std::vector<Spot> ReadSpots(const JsonDocument& rows) const;
    std::vector<Vec3> ReadLine(const JsonDocument& line) const;
    Region ReadRegion(const JsonDocument& from, const std::string& kind) const;
    void ReadWalls();
    void ReadThings(const JsonDocument& things);

    JsonDocument _layout;
    bool _flip = false;
};
