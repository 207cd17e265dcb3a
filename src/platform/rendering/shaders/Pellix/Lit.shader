// Surfaces of the world: lightmaps or the light all around, the sun with its shadows, fog.
texture _MainTex 1
color _Color 1
float _Reflectivity 0

[vertex]
out vec3 Place;
out vec3 Side;
out vec2 Coordinates;
out vec2 LightmapCoordinates;
out vec4 Tint;

void main() {
  Place = PlaceInWorld(Position);
  Side = TurnToWorld(Normal);
  Coordinates = Coordinate;
  vec4 scaleOffset = GetExtra();
  LightmapCoordinates = LightmapCoordinate * scaleOffset.xy + scaleOffset.zw;
  Tint = VertexColor * _Color;
  gl_Position = ViewProjection * vec4(Place, 1.0);
}

[fragment]
in vec3 Place;
in vec3 Side;
in vec2 Coordinates;
in vec2 LightmapCoordinates;
in vec4 Tint;

void main() {
  vec4 color = texture(_MainTex, Coordinates) * Tint;
  vec3 normal = normalize(Side);
  float slant = max(dot(normal, LightDirection.xyz), 0.0);
  float sunlight = GetSunlight(Place, normal);
  vec3 light;
  if (Surface.x > 0.5) {
    // The sun is in the map already; what moves takes it away.
    light = texture(Lightmap, LightmapCoordinates).rgb * 2.0 * mix(1.0, sunlight, min(slant * 4.0, 1.0));
  } else {
    light = GetAmbient(normal) + LightColor.rgb * slant * sunlight;
  }
  vec3 lit = color.rgb * light;
  if (_Reflectivity > 0.0) {
    vec3 mirrored = texture(Reflection, reflect(Place - Eye.xyz, normal)).rgb * FogRange.w;
    lit = mix(lit, mirrored, _Reflectivity);
  }
  FragmentColor = vec4(AddFog(lit, Place), color.a);
}
