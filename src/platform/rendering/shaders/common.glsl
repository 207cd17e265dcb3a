// Precedes the code of every shader; with VERTEX defined it is the whole vertex shader.

// The same list as ViewValues in back_end.h.
layout(std140) uniform View {
  mat4 ViewProjection;
  mat4 ShadowProjection;
  vec4 Eye;
  vec4 LightDirection;
  vec4 LightColor;
  vec4 Ambient[3];
  vec4 FogColor;
  vec4 FogRange;
};

#ifdef VERTEX

layout(location = 0) in vec3 Position;
layout(location = 1) in vec3 Normal;
layout(location = 2) in vec2 Coordinate;
layout(location = 3) in vec2 LightmapCoordinate;
layout(location = 4) in vec4 VertexColor;
layout(location = 5) in vec4 VertexBones;
layout(location = 6) in vec4 BoneWeights;

// The object's place in the world: the rows of a matrix.
layout(location = 7) in vec4 ObjectRowX;
layout(location = 8) in vec4 ObjectRowY;
layout(location = 9) in vec4 ObjectRowZ;
layout(location = 10) in vec4 ObjectExtra;
layout(location = 11) in float FirstBone;

// The matrices of all bones: three pixels each, 256 bones a row.
uniform highp sampler2D Bones;

// The inputs of the fragment shaders.
out vec3 Point;  // In the space of the mesh.
out vec3 Place;  // In the world.
out vec3 Side;   // The normal in the world; of any length.
out vec2 Coordinates;
out vec2 LightmapCoordinates;
out vec4 Tint;
flat out vec4 Extra;

// The matrix of this vertex: that of its bones, or the object's if it has none.
mat3x4 GetRows() {
  if (FirstBone < 0.0) return mat3x4(ObjectRowX, ObjectRowY, ObjectRowZ);
  mat3x4 rows = mat3x4(0.0);
  for (int i = 0; i < 4 && BoneWeights[i] > 0.0; i++) {
    int bone = int(FirstBone + VertexBones[i]);
    ivec2 pixel = ivec2(bone % 256 * 3, bone / 256);
    rows += BoneWeights[i] * mat3x4(texelFetch(Bones, pixel, 0),
                                    texelFetch(Bones, pixel + ivec2(1, 0), 0),
                                    texelFetch(Bones, pixel + ivec2(2, 0), 0));
  }
  return rows;
}

void main() {
  mat3x4 rows = GetRows();
  vec4 point = vec4(Position, 1.0);
  mat3 turned = transpose(mat3(rows));
  Point = Position;
  Place = point * rows;
  // Stays perpendicular to surfaces that are scaled differently along their axes.
  Side = mat3(cross(turned[1], turned[2]), cross(turned[2], turned[0]),
              cross(turned[0], turned[1])) * Normal;
  Coordinates = Coordinate;
  Extra = ObjectExtra;
  LightmapCoordinates = LightmapCoordinate * Extra.xy + Extra.zw;
  Tint = VertexColor;
  gl_Position = ViewProjection * vec4(Place, 1.0);
}

#else

in vec3 Point;
in vec3 Place;
in vec3 Side;
in vec2 Coordinates;
in vec2 LightmapCoordinates;
in vec4 Tint;
flat in vec4 Extra;

out vec4 FragmentColor;

// x: 1 with a lightmap. y: 1 if it receives shadows. z: the strength of reflections.
uniform vec4 Surface;
uniform sampler2D Lightmap;
uniform samplerCube Reflection;
uniform highp sampler2DShadow ShadowMap;

// How much of the sun reaches a place, 0 to 1.
float GetSunlight(vec3 place, vec3 normal) {
#if LOD < 200
  return 1.0;
#else
  float strength = LightDirection.w * Surface.y;
  if (strength <= 0.0) return 1.0;
  vec4 p = ShadowProjection * vec4(place + normal * LightColor.w, 1.0);
  vec3 inMap = p.xyz * 0.5 + 0.5;
  if (any(lessThan(inMap, vec3(0.0))) || any(greaterThan(inMap, vec3(1.0)))) return 1.0;
  // Four samples around the place smooth the steps between the pixels of the map.
  vec2 pixel = 1.0 / vec2(textureSize(ShadowMap, 0));
  inMap.z -= Eye.w;
  float light = texture(ShadowMap, inMap + vec3(-0.25, -0.75, 0.0) * pixel.xyx) +
                texture(ShadowMap, inMap + vec3(0.75, -0.25, 0.0) * pixel.xyx) +
                texture(ShadowMap, inMap + vec3(0.25, 0.75, 0.0) * pixel.xyx) +
                texture(ShadowMap, inMap + vec3(-0.75, 0.25, 0.0) * pixel.xyx);
  return 1.0 - strength * (1.0 - light * 0.25);
#endif
}

vec3 GetAmbient(vec3 normal) {
  vec3 vertical = normal.y > 0.0 ? Ambient[0].rgb : Ambient[2].rgb;
  return mix(Ambient[1].rgb, vertical, abs(normal.y));
}

vec3 AddFog(vec3 color, vec3 place) {
  float mode = FogColor.w;
  if (mode < 0.5) return color;
  float distance = length(place - Eye.xyz);
  float thickness = distance * FogRange.z;
  float clearness = mode < 1.5 ? (FogRange.y - distance) / max(FogRange.y - FogRange.x, 0.0001)
                  : mode < 2.5 ? exp(-thickness)
                               : exp(-thickness * thickness);
  return mix(FogColor.rgb, color, clamp(clearness, 0.0, 1.0));
}

#endif
