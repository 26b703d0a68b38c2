#pragma once

#include "engine/render/mesh_data.h"
#include "engine/render/shape.h"
#include "engine/store/json_document.h"
#include "game/places/environment_style.h"

#include <string>
#include <vector>

/// The layout of an environment, mirrored and decorated for one level.
class LevelLayout {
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
    /// A painted region of the ground: a curve with a width, a polygon or a disc.
    struct Region {
        std::string kind;
        Color color;
        std::vector<Vec3> points; ///< at least two; a closed line ends at its first point
        float half = 0;           ///< half the width of a curve, radius of a disc
        float rough = 0;          ///< how irregular the edge is, in units
        bool isArea = false;      ///< a polygon; otherwise a curve or a disc
        bool isGap = false;       ///< cuts through regions of all other kinds
        /// Returns the distance to the edge, positive inside.
        float Distance(Vec3 point) const;
        /// A quick test: false only if the point is more than two units outside.
        bool Reaches(Vec3 point) const { return point.x >= min.x && point.x <= max.x && point.z >= min.z && point.z <= max.z; }
        Vec3 min, max;
        /// Each bounding box covers `Stretch` segments, so that `Distance` can skip those far from the point.
        static constexpr size_t Stretch = 16;
        std::vector<Bounds> stretches;
    };
    struct Wall {
        Vec3 from, to; ///< drivable ground is on the right of this line
    };
    struct House {
        Vec3 position, size;
        float yaw = 0;
        int color = 0;
    };

    /// Returns levels.json: the rows of all levels, and the tables they share.
    static const JsonDocument& Tables();

    /// Throws if the layout named in the row is missing or corrupt.
    explicit LevelLayout(const JsonDocument& row);
    /// Uses the given text of a layout's file instead of reading the file. Throws if it is corrupt.
    LevelLayout(const JsonDocument& row, const std::string& text);

    std::vector<Spot> Spots(const char* marker) const { return ReadSpots(_layout.at("markers").value(marker, JsonDocument::array())); }
    Spot Start() const { return ReadSpot(_layout.at("markers").at("start")); }
    /// Deep water: its outline, and the respawn point.
    struct Pit {
        std::vector<Vec3> outline;
        Spot revive;
    };
    std::vector<Pit> Pits() const;
    /// A secret lane behind thorns: its trigger positions, and where its prizes are.
    struct SecretLane {
        Spot enter;
        std::vector<Spot> exits, prizes;
        float width = 6;
    };
    SecretLane Secret() const;
    /// Opens the hedge of the secret lane.
    void OpenSecret();
    /// Returns how far behind the nearest wall a point is; 0 where cars drive.
    float BehindWalls(Vec3 point) const;
    /// True if water is visible there, i.e. not covered by another region.
    bool IsWater(Vec3 point) const;
    /// Returns the waypoints of the railroad, a closed loop. Most environments have none.
    std::vector<Spot> Rails() const { return ReadSpots(_layout.value("rails", JsonDocument::array())); }
    /// Returns the waypoints of a closed route, in driving order.
    std::vector<Spot> Route(const std::string& name) const;

    std::string place; ///< name of the environment in places.json, where it has to have a `ground`
    const EnvironmentStyle* style = nullptr;
    float x0, z0, x1, z1; ///< bounds of the floor
    std::vector<Region> ground;
    std::vector<Wall> walls;
    std::vector<Box> boxes;
    std::vector<Prop> props;
    std::vector<House> houses;
    std::vector<House> rocks; ///< each is as long as it is wide: `size.z` equals `size.x`

private:
    Vec3 At(float x, float y, float z) const { return _flip ? Vec3{z, y, x} : Vec3{x, y, z}; }
    float Turn(float yaw) const { return _flip ? 90 - yaw : yaw; }
    Spot ReadSpot(const JsonDocument& row) const;
    std::vector<Spot> ReadSpots(const JsonDocument& rows) const;
    std::vector<Vec3> ReadLine(const JsonDocument& line) const;
    Region ReadRegion(const JsonDocument& from, const std::string& kind) const;
    void ReadWalls();
    void ReadBoxesAndProps(const JsonDocument& row);

    JsonDocument _layout;
    bool _flip = false;
};
